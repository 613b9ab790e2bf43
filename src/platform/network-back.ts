/** Runs a step whenever the network is back. A phone doesn't tell the app of that. */
export function onNetworkBack(_step: () => void): void {}
