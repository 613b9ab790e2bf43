import { HqSupport } from '@/feedback/hq/hq-support';

export default HqSupport;
