import { lazyPage } from '#/components/boundaries/lazyPage';

const SupportLayout = lazyPage(async () => ({
  default: (await import('#/screens/support/SupportLayout')).SupportLayout,
}));

export const unstable_settings = { anchor: 'index' };

export default () => <SupportLayout />;
