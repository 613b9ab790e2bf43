// What differs between builds of the Android app, from their environment. release.env.example says who provides it.
const { EXPO_PUBLIC_WEB_ORIGIN, EAS_PROJECT_ID, GOOGLE_SERVICES_FILE, VERSION_CODE, SENTRY_AUTH_TOKEN } =
  process.env;

module.exports = ({ config }) => ({
  ...config,
  android: {
    ...config.android,
    ...(VERSION_CODE && { versionCode: Number(VERSION_CODE) }),
    ...(GOOGLE_SERVICES_FILE && { googleServicesFile: GOOGLE_SERVICES_FILE }),
    intentFilters: invitationLinks(EXPO_PUBLIC_WEB_ORIGIN),
  },
  ...(EAS_PROJECT_ID && { extra: { eas: { projectId: EAS_PROJECT_ID } } }),
  // Makes crash reports readable; without the service's key it would break release builds.
  plugins: [...config.plugins, ...(SENTRY_AUTH_TOKEN ? ['@sentry/react-native/expo'] : [])],
});

/** Links that people send each other open the app, once the host has said that it is theirs. */
function invitationLinks(origin) {
  if (!origin?.startsWith('https://')) return [];
  const { host } = new URL(origin);
  return [
    {
      action: 'VIEW',
      autoVerify: true,
      category: ['BROWSABLE', 'DEFAULT'],
      data: ['/join/', '/friend-invite/', '/house-invites'].map((pathPrefix) => ({
        scheme: 'https',
        host,
        pathPrefix,
      })),
    },
  ];
}
