export { TransactionsIndex as default } from '#/screens/transactions/TransactionsIndex';
