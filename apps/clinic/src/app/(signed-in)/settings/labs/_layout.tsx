/*
 * Loads the labs' layout lazily and anchors it at `index`, the list beside the `[labId]` detail
 * route.
 */
import { lazyPage } from '#/components/boundaries/lazyPage';
import { anchoredAt } from '#/screens/shell/anchoredAt';

const LabsLayout = lazyPage(async () => ({
  default: (await import('#/screens/clinicSettings/labs/LabsLayout')).LabsLayout,
}));

export const unstable_settings = anchoredAt('index');

export default () => <LabsLayout />;
