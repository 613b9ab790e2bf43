/** The backend on the developer's machine, as the Android emulator reaches it. */
export const defaultBackendUrl = () => 'http://10.0.2.2:4680';
