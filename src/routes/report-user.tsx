import { ReportUser } from '@/account/report-user';

export default ReportUser;
