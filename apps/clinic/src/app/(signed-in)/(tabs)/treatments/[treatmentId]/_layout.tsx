import { lazyPart } from '#/components/lazyPart';

// The router asks for every layout at its start, but most visits begin elsewhere.
const TreatmentDetailLayout = lazyPart(async () => ({
  default: (await import('#/screens/treatments/page/TreatmentDetailLayout')).TreatmentDetailLayout,
}));

export default () => <TreatmentDetailLayout />;
