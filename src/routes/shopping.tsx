import { Shopping } from '@/routines/shopping/shopping';

export default Shopping;
