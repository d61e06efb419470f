export { QrSignInScreen as default } from '#/screens/auth/deviceLink/QrSignInScreen';
