/*
 * Draws one lab's work as an AccountTable whose rows, export and overpayment alert all start from
 * a single call of useLabWorkItems. The search text is kept here and passed into that hook, while
 * the filters live in the lab page's state, from which the hook derives them. The hook also hands
 * back buildQuery, which the export runs again, so the file follows the same conditions and order
 * as the screen. What a row lets the user do is decided here: a right that is lacking reaches the
 * row as an undefined handler.
 */
import { useCallback } from 'react';
import { useKeptState } from '#/components/lists/useKeptState';
import { stateIcon } from '#/components/NonIdealState';
import { useSystem } from '#/library/data/liveQueries';
import { fetchAllDatabaseListRows } from '#/library/export/fetchAllRows';
import { clearKeys } from '#/library/lists/selections';
import { useListSearchTracking } from '#/library/lists/usage/useListSearchTracking';
import { useLocale } from '#/library/locale/LocaleProvider';
import { DentalProthesis } from '#/records/labs/DentalProthesis';
import { useChangeLabWorkStatus } from '#/records/labs/useChangeLabWorkStatus';
import { usePartRemark } from '#/records/team/usePartRemark';
import { useTreatmentTransactionGates } from '#/records/treatments/transactionGates';
import { useCanEditLabWork } from '#/records/treatments/treatmentAbilities';
import { AccountTable } from '#/screens/transactions/accounts/table/AccountTable';
import { hasTabFilters, WORK_ITEMS_TAB_FILTER_KEYS } from '../labPage';
import { LabTabPills } from '../pills/LabTabPills';
import { useLabPage } from '../useLabPage';
import type { LabWorkItem } from './createBuildLabWorkItemsQuery';
import { LabOverpaidAlert } from './LabOverpaidAlert';
import { LabWorkItemRow } from './LabWorkItemRow';
import { labWorkItemsExportConfig, labWorkItemsExportFilters } from './labWorkItemsExport';
import { useLabWorkItems } from './useLabWorkItems';

const COLUMNS = ['العمل والمريض', 'تاريخ الإنشاء', 'الحالة', 'التكلفة', 'المدفوع للمخبر', 'المتبقي'];
/** The list's name in usage events. */
const LAB_WORK_ITEMS_LIST = 'lab_work_items';
/**
 * Says that the lab has no work at all, whereas NOTHING_FOUND advises removing filters and so fits
 * only a list that has been narrowed.
 */
const NO_WORK = {
  icon: stateIcon(DentalProthesis),
  title: 'لا أعمال مخبرية',
  subtitle: 'لا أعمال مخبرية مسجّلة لدى هذا المخبر',
};
const NOTHING_FOUND = { title: 'لا نتائج', subtitle: 'جرّب إزالة التصفية للاطلاع على كافة الأعمال المخبرية' };

/** What a lab makes for the clinic, and what is left to pay for each piece. */
export function LabWorkItemsTab() {
  const { labId, labName, state, setState, completelyEmptyTabs, canPayLab, openPayment } = useLabPage();
  const { locale } = useLocale();
  const system = useSystem();
  // Contains the lab's id, so text typed for one lab is not kept under the key of another.
  const placeKey = `${LAB_WORK_ITEMS_LIST}:${labId}`;
  const [searchText, setSearchText] = useKeptState(`${placeKey}:search`, '');
  // The alert needs the filters and the export needs buildQuery, so both are taken out by name;
  // what remains goes to the table as it is.
  const { rows, filters, buildQuery, searchTerm, ...list } = useLabWorkItems(searchText);
  const { trackResultOpened } = useListSearchTracking(LAB_WORK_ITEMS_LIST, searchText);
  const canEdit = useCanEditLabWork();
  const { canAddFor } = useTreatmentTransactionGates();
  const remarks = usePartRemark('labWork');
  const changeStatus = useChangeLabWorkStatus();
  // Changing the status and paying depend on separate rights, each asked for the member to whom
  // the treatment is assigned, so a row can get one handler without the other. Everything read
  // inside must stay in the dependencies, or rows would keep handlers from before a change of
  // rights.
  const renderItem = useCallback(
    ({ item, index }: { item: LabWorkItem; index: number }) => (
      <LabWorkItemRow
        item={item}
        index={index}
        searchTerm={searchTerm}
        onOpen={trackResultOpened}
        // The work of archived patients is read-only, but the lab can still be paid for it.
        onStatusChange={
          canEdit(item.assigned_organization_member_id) && !item.patient_archived_at ? changeStatus : undefined
        }
        onPay={canPayLab && canAddFor(item.assigned_organization_member_id) ? openPayment : undefined}
      />
    ),
    [searchTerm, trackResultOpened, canEdit, changeStatus, canPayLab, canAddFor, openPayment],
  );
  return (
    <AccountTable
      rows={rows}
      list={list}
      renderItem={renderItem}
      columns={COLUMNS}
      placeKey={placeKey}
      search={{
        value: searchText,
        onChangeText: setSearchText,
        label: 'بحث في الأعمال',
        isDisabled: completelyEmptyTabs['work-items'],
      }}
      pills={<LabTabPills tab="work-items" isListRead={!list.isLoading} />}
      exported={{
        config: labWorkItemsExportConfig(locale),
        whose: () => labName,
        remarks,
        filters: labWorkItemsExportFilters(state, searchText),
        // The steps are spread last, so a key they share with the options before them takes their
        // value.
        fetchRows: (toItem, steps) =>
          fetchAllDatabaseListRows({ ...system, table: 'lab_work_items', buildQuery, toItem, ...steps }),
      }}
      alert={
        <LabOverpaidAlert labId={labId} filters={filters} onShowOverpaid={() => setState({ wPay: ['overpaid'] })} />
      }
      filters={state}
      hasFilters={hasTabFilters(state, 'work-items')}
      onClearFilters={() => setState(clearKeys(WORK_ITEMS_TAB_FILTER_KEYS))}
      name="الأعمال المخبرية"
      empty={NO_WORK}
      nothingFound={NOTHING_FOUND}
      testID="lab-work-items"
    />
  );
}
