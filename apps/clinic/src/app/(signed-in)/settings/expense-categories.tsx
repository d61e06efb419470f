export { ExpenseCategoriesPage as default } from '#/screens/clinicSettings/expenseCategories/ExpenseCategoriesPage';
