import { SplitView } from '@/splits/view/split-view';

export default SplitView;
