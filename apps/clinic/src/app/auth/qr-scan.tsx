export { QrScanSignInScreen as default } from '#/screens/auth/deviceLink/QrScanSignInScreen';
