const { getDefaultConfig } = require('expo/metro-config');
const { checkBuildSettings } = require('./scripts/release-settings');

checkBuildSettings();

const config = getDefaultConfig(__dirname);
// A module runs when it is first needed, not when the app starts: a third of the start's time.
config.transformer.getTransformOptions = async () => ({ transform: { inlineRequires: true } });
// An answer that the network cuts off must fail. On Android the `fetch` that Expo puts in place takes it for whole.
process.env.EXPO_PUBLIC_USE_RN_FETCH ??= '1';
// The build's settings are written into the modules: with other settings, those of an earlier build are of no use.
const buildSettings = Object.entries(process.env).filter(([name]) => name.startsWith('EXPO_PUBLIC_'));
config.cacheVersion = JSON.stringify([config.cacheVersion, buildSettings.sort()]);
module.exports = config;
