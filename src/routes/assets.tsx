import { Assets } from '@/house/assets/assets';

export default Assets;
