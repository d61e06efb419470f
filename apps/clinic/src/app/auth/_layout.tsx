export { AuthArea as default } from '../../screens/auth/AuthArea';
