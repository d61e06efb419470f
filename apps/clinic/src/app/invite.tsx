export { InviteScreen as default } from '../screens/shell/InviteScreen';
