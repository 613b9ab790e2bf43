import { ScanReceiptRoute } from '@/receipts/scan/scan-receipt';

export default ScanReceiptRoute;
