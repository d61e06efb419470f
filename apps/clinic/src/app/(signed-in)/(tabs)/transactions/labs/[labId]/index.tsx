export { LabIndexRedirect as default } from '#/screens/transactions/labs/LabIndexRedirect';
