/*
 * Loads the first-steps layout through a dynamic import, renaming its named export to `default`.
 */
import { lazyPage } from '#/components/boundaries/lazyPage';

const FirstStepsLayout = lazyPage(async () => ({
  default: (await import('#/screens/shell/FirstStepsLayout')).FirstStepsLayout,
}));

export default () => <FirstStepsLayout />;
