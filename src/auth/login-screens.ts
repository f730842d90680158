// One script for the ways to log in.
export { CodeLoginScreen } from './code-login/code-login-screen'
export { ForgotPasswordScreen } from './forgot-password/forgot-password-screen'
