import { lazyPage } from '#/components/boundaries/lazyPage';

const InvitesStack = lazyPage(async () => ({
  default: (await import('#/screens/clinicSettings/team/invites/InvitesStack')).InvitesStack,
}));

export const unstable_settings = { anchor: 'index' };

export default () => <InvitesStack />;
