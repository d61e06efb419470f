import { lazyPart } from '#/components/lazyPart';

// Loaded lazily: the router imports every layout at its start, but most visits begin elsewhere.
const PatientTreatmentDetailLayout = lazyPart(async () => ({
  default: (await import('#/screens/treatments/page/PatientTreatmentDetailLayout')).PatientTreatmentDetailLayout,
}));

export default () => <PatientTreatmentDetailLayout />;
