import { NotFound } from '@/shell/fallback/not-found';

export default NotFound;
