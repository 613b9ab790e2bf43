import { ScreenToCome } from '@/shell/fallback/screen-to-come';

export default ScreenToCome;
