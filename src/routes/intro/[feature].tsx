import { FeatureIntro } from '@/routines/feature-intro';

export default FeatureIntro;
