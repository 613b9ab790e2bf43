import { Features } from '@/house/settings/features';

export default Features;
