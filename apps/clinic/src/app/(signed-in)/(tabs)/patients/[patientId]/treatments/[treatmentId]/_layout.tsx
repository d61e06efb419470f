import { lazyPage } from '#/components/boundaries/lazyPage';

// Loaded lazily: the router imports every layout at its start, but most visits begin elsewhere.
const PatientTreatmentDetailLayout = lazyPage(async () => ({
  default: (await import('#/screens/treatments/page/PatientTreatmentDetailLayout')).PatientTreatmentDetailLayout,
}));

export default () => <PatientTreatmentDetailLayout />;
