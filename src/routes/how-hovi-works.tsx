import { HowHoviWorks } from '@/welcome/how-hovi-works';

export default HowHoviWorks;
