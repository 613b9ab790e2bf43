// Where most people live, and far from UTC, which a day or time is easily taken in by mistake.
process.env.TZ = 'Australia/Sydney';

const shared = {
  rootDir: __dirname,
  moduleNameMapper: { '^@/(.*)$': '<rootDir>/src/$1' },
  modulePathIgnorePatterns: ['<rootDir>/dist', '<rootDir>/.local'],
};

/** Four kinds of tests, told apart by their file names. */
module.exports = {
  testTimeout: 180_000,
  projects: [
    {
      ...shared,
      displayName: 'rules',
      testEnvironment: 'node',
      testMatch: ['**/*.test.ts'],
      setupFiles: ['<rootDir>/scripts/jest/mock-random.js'],
      // Where the bundler reads the build's settings from.
      transformIgnorePatterns: ['/node_modules/(?!expo/virtual/)'],
      testPathIgnorePatterns: ['/node_modules/', '\\.live\\.test\\.ts$'],
    },
    {
      ...shared,
      displayName: 'components',
      preset: 'jest-expo/android',
      testEnvironment: '<rootDir>/scripts/jest/app-environment.js',
      testMatch: ['**/*.test.tsx'],
      setupFiles: ['<rootDir>/scripts/jest/mock-random.js', '<rootDir>/scripts/jest/mock-native.js'],
    },
    {
      ...shared,
      displayName: 'live',
      preset: 'jest-expo/android',
      testMatch: ['**/*.live.test.ts'],
      testEnvironment: '<rootDir>/scripts/jest/network-environment.js',
      setupFiles: ['<rootDir>/scripts/jest/mock-random.js', '<rootDir>/scripts/jest/mock-native.js'],
      setupFilesAfterEnv: ['<rootDir>/scripts/jest/restore-network.js'],
      globalSetup: '<rootDir>/scripts/jest/start-backend.js',
      globalTeardown: '<rootDir>/scripts/jest/stop-backend.js',
    },
    {
      ...shared,
      displayName: 'journeys',
      testEnvironment: 'node',
      testMatch: ['**/*.journey.ts'],
      globalSetup: '<rootDir>/scripts/jest/start-journeys.js',
      globalTeardown: '<rootDir>/scripts/jest/stop-journeys.js',
    },
  ],
};
