import { lazyPart } from '#/components/lazyPart';

const SupportLayout = lazyPart(async () => ({
  default: (await import('#/screens/support/SupportLayout')).SupportLayout,
}));

export const unstable_settings = { anchor: 'index' };

export default () => <SupportLayout />;
