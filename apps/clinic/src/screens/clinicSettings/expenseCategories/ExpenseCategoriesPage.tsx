/*
 * Connects the clinic's expense categories to the shared catalogue page, behind the permission to
 * read them. A live query supplies the categories, which become rows with `name` as `label`, and
 * saving maps them back. Unlike chairs, categories are deleted and not archived, so the one entry
 * in a row's menu leads to a confirmation and then to the delete.
 */
import Receipt from 'lucide-react-native/icons/receipt';
import Trash from 'lucide-react-native/icons/trash-2';
import { useMemo } from 'react';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { ProtectedScreen } from '#/components/permissions/ProtectedScreen';
import { tellFailure } from '#/components/tellFailure';
import { useLiveQuery, useSystem } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildExpenseCategoriesQuery } from '#/records/money/expenseCategories/createBuildExpenseCategoriesQuery';
import { ExpenseCategoryForm } from '#/records/money/expenseCategories/ExpenseCategoryForm';
import { deleteExpenseCategory, saveExpenseCategory } from '#/records/money/expenseCategories/expenseCategoryWrites';
import { CataloguePage, type CatalogueRow } from '../catalogue/CataloguePage';

const SCOPE = 'ExpenseCategories';
/**
 * There is no `takenByArchived`, because these rows are never archived: `taken` covers each clash
 * of names.
 */
const TEXTS = {
  add: 'إضافة فئة نفقات',
  edit: 'تعديل فئة النفقات',
  none: 'لا فئات نفقات بعد',
  why: 'تُصنّف بها نفقات العيادة، فيظهر أين يُصرف المال',
  taken: 'توجد فئة بهذا الاسم',
};

/** The categories of the clinic's expenses. */
export const ExpenseCategoriesPage = () => (
  <ProtectedScreen ability={{ on: 'expense_categories', action: 'read' }}>
    <ExpenseCategoriesPageContent />
  </ProtectedScreen>
);

/**
 * The hooks stand in a component of their own, so the query starts only when `ProtectedScreen`
 * renders its content.
 */
function ExpenseCategoriesPageContent() {
  const { db } = useSystem();
  const { organizationId } = useOrganization();
  const confirmDestructive = useConfirmDestructiveAction();
  const build = useMemo(() => createBuildExpenseCategoriesQuery(organizationId), [organizationId]);
  const { data: categories, ...list } = useLiveQuery(build, 'settings:expense-categories');
  // Without `isArchived`, each row counts as current and gets an edit button. The memo keeps the
  // same array until the query returns new data.
  const rows = useMemo(
    () => (categories ?? []).map(({ id, name, hex_color }) => ({ id, label: name, hex_color })),
    [categories],
  );
  // Warns that the expenses of the category stay and merely lose it, which the user can't tell
  // from the list.
  const askToDelete = ({ id: categoryId, label }: CatalogueRow) =>
    confirmDestructive({
      title: 'حذف فئة النفقات',
      message: `ستبقى النفقات المسجّلة في «${label}» كما هي، لكن دون فئة.`,
      // The delete is called only in here, after the confirmation. A failure is reported by
      // `tellFailure`, since nothing awaits this handler.
      onDestructiveActionPress: () =>
        void tellFailure(SCOPE, deleteExpenseCategory(db, { categoryId }), 'تعذّر حذف الفئة'),
    });
  return (
    <CataloguePage
      title="فئات النفقات"
      icon={Receipt}
      resource="expense_categories"
      texts={TEXTS}
      rows={rows}
      list={list}
      form={ExpenseCategoryForm}
      save={({ label: name, hex_color }, editId) =>
        saveExpenseCategory(db, { organizationId, editId, name, hex_color })
      }
      actionsFor={(category) => [
        {
          id: 'delete',
          label: 'حذف',
          icon: Trash,
          isDestructive: true,
          ability: { on: 'expense_categories', action: 'delete' },
          // Editing and deleting are separate rights, so a member may see one of the two actions
          // without the other.
          onPress: () => askToDelete(category),
        },
      ]}
      scope={SCOPE}
      testID="expense-category"
    />
  );
}
