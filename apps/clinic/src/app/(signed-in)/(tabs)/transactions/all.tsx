export { AllTransactions as default } from '#/screens/transactions/all/AllTransactions';
