const [transformer, babel] = require('jest-expo/jest-preset').transform['\\.[jt]sx?$']

/** @type {import('jest').Config} */
module.exports = {
  preset: 'jest-expo',
  // Against a hang only: with a cold cache the first test of a file waits for all console modules.
  testTimeout: 180_000,
  testMatch: ['<rootDir>/{src,backend,scripts,test}/**/*.test.{ts,tsx}'],
  setupFilesAfterEnv: ['<rootDir>/test/setup.ts'],
  moduleNameMapper: {
    '^@/(.*)$': '<rootDir>/src/$1',
    '^@backend/(.*)$': '<rootDir>/backend/$1',
    '^@test/(.*)$': '<rootDir>/test/$1',
    '\\.css$': '<rootDir>/test/empty.js',
  },
  transform: {
    // As in the builds, the React Compiler rewrites the app's own code: a screen that it would
    // leave stale is stale here too.
    '^(?!.*(node_modules|\\.test\\.)).*/src/.*\\.tsx?$': [
      transformer,
      { ...babel, caller: { ...babel.caller, supportsReactCompiler: true } },
    ],
  },
  transformIgnorePatterns: [
    '/node_modules/(?!((jest-)?react-native|@react-native|expo|@expo|standard-navigation|uniwind|hono|@hono|@tanstack|@fortawesome|js-base64|uuid|gcoord|@noble|request-filtering-agent|htmlparser2|entities|dom(elementtype|handler|utils|-serializer))(.*)/)',
  ],
}
