/*
 * Loads the settings layout lazily and anchors it at `index`.
 */
import { lazyPage } from '#/components/boundaries/lazyPage';
import { anchoredAt } from '#/screens/shell/anchoredAt';

const SettingsLayout = lazyPage(async () => ({
  default: (await import('#/screens/account/SettingsLayout')).SettingsLayout,
}));

/**
 * The router reads this from the route module itself, so it stays outside the lazy import.
 */
export const unstable_settings = anchoredAt('index');

export default () => <SettingsLayout />;
