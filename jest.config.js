/** @type {import('jest').Config} */
module.exports = {
  preset: 'jest-expo',
  // With a cold cache the first test of a file waits for its modules.
  testTimeout: 60_000,
  testMatch: ['<rootDir>/{src,backend,scripts}/**/*.test.{ts,tsx}'],
  setupFilesAfterEnv: ['<rootDir>/test/setup.ts'],
  moduleNameMapper: {
    '^@/(.*)$': '<rootDir>/src/$1',
    '^@backend/(.*)$': '<rootDir>/backend/$1',
    '^@test/(.*)$': '<rootDir>/test/$1',
    '\\.css$': '<rootDir>/test/empty.js',
  },
  transformIgnorePatterns: [
    '/node_modules/(?!((jest-)?react-native|@react-native|expo|@expo|standard-navigation|uniwind|hono|@hono|@tanstack|@fortawesome|js-base64|gcoord|@noble)(.*)/)',
  ],
}
