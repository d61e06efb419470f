import { lazyPart } from '#/components/lazyPart';

// The router asks for every layout at its start, but most visits begin elsewhere.
const Patients = lazyPart(async () => ({
  default: (await import('#/screens/patients/page/Patients')).Patients,
}));

export default () => <Patients />;
