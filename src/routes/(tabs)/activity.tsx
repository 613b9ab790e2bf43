import { Activity } from '@/home/activity/activity';

export default Activity;
