import { AppTour } from '@/stories/app-tour/app-tour';

export default AppTour;
