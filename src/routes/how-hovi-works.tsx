import { HowHoviWorks } from '@/stories/welcome/how-hovi-works';

export default HowHoviWorks;
