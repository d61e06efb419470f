import { lazyPart } from '#/components/lazyPart';

const InvitesStack = lazyPart(async () => ({
  default: (await import('#/screens/clinicSettings/team/invites/InvitesStack')).InvitesStack,
}));

export const unstable_settings = { anchor: 'index' };

export default () => <InvitesStack />;
