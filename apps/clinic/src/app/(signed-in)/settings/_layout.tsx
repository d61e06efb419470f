import { lazyPage } from '#/components/boundaries/lazyPage';

const SettingsLayout = lazyPage(async () => ({
  default: (await import('#/screens/account/SettingsLayout')).SettingsLayout,
}));

export const unstable_settings = { anchor: 'index' };

export default () => <SettingsLayout />;
