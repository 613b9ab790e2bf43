export { OnboardingPager, type PagerHandle } from './onboarding-pager';
export { PageContents } from './page-contents';
export { Drift, usePageOffset } from './page-offset';
