// Browsers vibrate at best in a crude way, and complain when it comes without a touch.
const quiet = () => {};

export const hapticSelect = quiet;
export const hapticToggle = quiet;
export const hapticArm = quiet;
export const hapticNudge = quiet;
export const hapticSlideCommit = quiet;
export const hapticStamp = quiet;
export const hapticSuccess = quiet;
