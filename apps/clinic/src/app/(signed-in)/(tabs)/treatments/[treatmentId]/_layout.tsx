import { lazyPart } from '#/components/lazyPart';

// Loaded lazily: the router imports every layout at its start, but most visits begin elsewhere.
const TreatmentDetailLayout = lazyPart(async () => ({
  default: (await import('#/screens/treatments/page/TreatmentDetailLayout')).TreatmentDetailLayout,
}));

export default () => <TreatmentDetailLayout />;
