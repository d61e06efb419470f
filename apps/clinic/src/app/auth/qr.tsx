export { QrSignInScreen as default } from '../../screens/deviceLink/QrSignInScreen';
