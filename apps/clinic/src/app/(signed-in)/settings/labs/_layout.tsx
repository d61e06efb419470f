import { lazyPart } from '#/components/lazyPart';

const LabsLayout = lazyPart(async () => ({
  default: (await import('#/screens/clinicSettings/labs/LabsLayout')).LabsLayout,
}));

export const unstable_settings = { anchor: 'index' };

export default () => <LabsLayout />;
