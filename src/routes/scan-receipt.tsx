import { ScanReceipt } from '@/receipts/scan/scan-receipt';

export default ScanReceipt;
