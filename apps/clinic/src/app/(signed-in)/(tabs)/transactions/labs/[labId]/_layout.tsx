import { lazyPart } from '#/components/lazyPart';

// Loaded lazily: the router imports every layout at its start, but most visits begin elsewhere.
const TransactionsLabLayout = lazyPart(async () => ({
  default: (await import('#/screens/transactions/labs/TransactionsLabLayout')).TransactionsLabLayout,
}));

export default () => <TransactionsLabLayout />;
