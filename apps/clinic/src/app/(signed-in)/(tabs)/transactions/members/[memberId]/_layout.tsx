import { lazyPart } from '#/components/lazyPart';

// Loaded lazily: the router imports every layout at its start, but most visits begin elsewhere.
const TransactionsMemberLayout = lazyPart(async () => ({
  default: (await import('#/screens/transactions/members/TransactionsMemberLayout')).TransactionsMemberLayout,
}));

export default () => <TransactionsMemberLayout />;
