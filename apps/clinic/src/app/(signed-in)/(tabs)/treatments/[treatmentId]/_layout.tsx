import { lazyPage } from '#/components/boundaries/lazyPage';

// Loaded lazily: the router imports every layout at its start, but most visits begin elsewhere.
const TreatmentDetailLayout = lazyPage(async () => ({
  default: (await import('#/screens/treatments/page/TreatmentDetailLayout')).TreatmentDetailLayout,
}));

export default () => <TreatmentDetailLayout />;
