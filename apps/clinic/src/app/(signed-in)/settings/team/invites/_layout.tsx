/*
 * Loads the invites' stack lazily and anchors it at `index`, the list beside the `[inviteId]` page
 * for sharing one.
 */
import { lazyPage } from '#/components/boundaries/lazyPage';
import { anchoredAt } from '#/screens/shell/anchoredAt';

const InvitesStack = lazyPage(async () => ({
  default: (await import('#/screens/clinicSettings/team/invites/InvitesStack')).InvitesStack,
}));

export const unstable_settings = anchoredAt('index');

export default () => <InvitesStack />;
