import { lazyPart } from '#/components/lazyPart';

// Loaded lazily: the router imports every layout at its start, but most visits begin elsewhere.
const Transactions = lazyPart(async () => ({
  default: (await import('#/screens/transactions/Transactions')).Transactions,
}));

export const unstable_settings = { anchor: 'index' };

export default () => <Transactions />;
