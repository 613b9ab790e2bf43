import { Welcome } from '@/stories/welcome/welcome';

export default Welcome;
