export { SignInScreen as default } from '#/screens/auth/signIn/SignInScreen';
