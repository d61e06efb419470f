import { lazyPart } from '#/components/lazyPart';

const SettingsLayout = lazyPart(async () => ({
  default: (await import('#/screens/account/SettingsLayout')).SettingsLayout,
}));

export const unstable_settings = { anchor: 'index' };

export default () => <SettingsLayout />;
