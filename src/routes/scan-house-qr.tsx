import { ScanHouseQr } from '@/onboarding/scanning/scan-house-qr';

export default ScanHouseQr;
