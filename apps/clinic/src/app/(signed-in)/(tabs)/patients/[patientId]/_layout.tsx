import { lazyPage } from '#/components/boundaries/lazyPage';

// Loaded lazily: the router imports every layout at its start, but most visits begin elsewhere.
const Patients = lazyPage(async () => ({
  default: (await import('#/screens/patients/page/Patients')).Patients,
}));

export default () => <Patients />;
