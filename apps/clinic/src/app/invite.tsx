export { InvitePage as default } from '../screens/onboarding/invites/InvitePage';
