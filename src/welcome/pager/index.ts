export { OnboardingPager, type PagerHandle } from './onboarding-pager';
export { Drift, usePageOffset } from './page-offset';
