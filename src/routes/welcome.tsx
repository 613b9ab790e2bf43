import { WelcomeFlow } from '@/stories/welcome/welcome-flow';

export default WelcomeFlow;
