export { InvitePage as default } from '../screens/invites/InvitePage';
