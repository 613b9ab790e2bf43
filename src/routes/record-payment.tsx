import { RecordPayment } from '@/settle/record-payment/record-payment';

export default RecordPayment;
