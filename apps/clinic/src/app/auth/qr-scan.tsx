export { QrScanSignInScreen as default } from '../../screens/deviceLink/QrScanSignInScreen';
