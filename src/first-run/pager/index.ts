export { OnboardingPager, type PagerHandle } from './onboarding-pager';
export { PageContents } from './page-contents';
export { usePageOffset } from './page-offset';
