import { PayIdScreen } from '@/settle/payid/payid-screen';

export default PayIdScreen;
