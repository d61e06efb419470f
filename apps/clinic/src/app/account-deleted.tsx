export { AccountDeletedScreen as default } from '../screens/auth/AccountDeletedScreen';
