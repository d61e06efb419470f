import { lazyPart } from '#/components/lazyPart';

// Loaded lazily: the router imports every layout at its start, but most visits begin elsewhere.
const Patients = lazyPart(async () => ({
  default: (await import('#/screens/patients/page/Patients')).Patients,
}));

export default () => <Patients />;
