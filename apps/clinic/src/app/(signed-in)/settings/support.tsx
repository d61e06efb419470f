export { SupportScreen as default } from '../../../screens/account/SupportScreen';
