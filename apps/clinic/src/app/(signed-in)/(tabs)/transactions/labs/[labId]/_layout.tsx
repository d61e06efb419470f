import { lazyPart } from '#/components/lazyPart';

// The router asks for every layout at its start, but most visits begin elsewhere.
const TransactionsLabLayout = lazyPart(async () => ({
  default: (await import('#/screens/transactions/labs/TransactionsLabLayout')).TransactionsLabLayout,
}));

export default () => <TransactionsLabLayout />;
