import { lazyPage } from '#/components/boundaries/lazyPage';

const LabsLayout = lazyPage(async () => ({
  default: (await import('#/screens/clinicSettings/labs/LabsLayout')).LabsLayout,
}));

export const unstable_settings = { anchor: 'index' };

export default () => <LabsLayout />;
