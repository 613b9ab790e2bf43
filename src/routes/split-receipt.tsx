import { SplitReceipt } from '@/splits/split-receipt';

export default SplitReceipt;
