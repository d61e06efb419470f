/*
 * Loads the support layout lazily and anchors it at `index`, the inbox beside the `[ticketId]`
 * threads.
 */
import { lazyPage } from '#/components/boundaries/lazyPage';
import { anchoredAt } from '#/screens/shell/anchoredAt';

const SupportLayout = lazyPage(async () => ({
  default: (await import('#/screens/support/SupportLayout')).SupportLayout,
}));

export const unstable_settings = anchoredAt('index');

export default () => <SupportLayout />;
