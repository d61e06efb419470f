/*
 * Lists a member's treatments with search, filters, export and the overpaid alert, for viewers who
 * may see the overview. The page context supplies the member, the filters and the right to pay;
 * `useMemberTreatments` turns these and the search text into rows and a query. Each row gets only
 * the callbacks that the viewer may use, and a missing callback hides the action or makes it
 * read-only. The alert changes the filters through the same page state that the list reads.
 */
import ClipboardList from 'lucide-react-native/icons/clipboard-list';
import { useCallback } from 'react';
import { useKeptState } from '#/components/lists/useKeptState';
import { stateIcon } from '#/components/NonIdealState';
import { useSystem } from '#/library/data/liveQueries';
import { fetchAllDatabaseListRows } from '#/library/export/fetchAllRows';
import { clearKeys } from '#/library/lists/selections';
import { useListSearchTracking } from '#/library/lists/usage/useListSearchTracking';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useChangeTreatmentStatus } from '#/records/treatments/status/useChangeTreatmentStatus';
import { useCanEditTreatment } from '#/records/treatments/treatmentAbilities';
import { NoAccess } from '#/screens/transactions/accounts/NoAccess';
import { AccountTable } from '#/screens/transactions/accounts/table/AccountTable';
import { hasTabFilters, TREATMENTS_TAB_FILTER_KEYS } from '../memberPage';
import { MemberTabPills } from '../pills/MemberTabPills';
import { useMemberPage } from '../useMemberPage';
import type { MemberTreatmentRow } from './createBuildMemberTreatmentsQuery';
import { MemberOverpaidAlert } from './MemberOverpaidAlert';
import { MemberTreatmentItem } from './MemberTreatmentItem';
import { memberTreatmentsExportConfig, memberTreatmentsExportFilters } from './memberTreatmentsExport';
import { useAdvance } from './useAdvance';
import { useMemberTreatments } from './useMemberTreatments';

/**
 * In the order of the cells in a row: name, date, status, price, share, paid and remaining.
 */
const COLUMNS = [
  'المعالجة والمريض',
  'تاريخ البدء',
  'الحالة',
  'مبلغ المعالجة',
  'حصة الطبيب',
  'المدفوع للطبيب',
  'المتبقي',
];
/** The list's name in usage events. */
const MEMBER_TREATMENTS_LIST = 'member_treatments';
const NO_TREATMENTS = {
  icon: stateIcon(ClipboardList),
  title: 'لا معالجات بعد',
  subtitle: 'تظهر هنا المعالجات التي يتولّاها الطبيب، وحصته من كلّ منها.',
};

/** What a member earned by each treatment, and what is left of that. */
export const MemberTreatmentsTab = () => (useMemberPage().canSeeOverview ? <Treatments /> : <NoAccess />);

/**
 * Kept apart from the access check, so that none of these hooks, the list query included, run for
 * a viewer without access.
 */
function Treatments() {
  const { memberId, memberName, isViewingSelf, state, setState, completelyEmptyTabs, canPayMember, openPayout } =
    useMemberPage();
  const { locale } = useLocale();
  const system = useSystem();
  // Contains the member's id, so that a search kept for one member does not turn up in the list of
  // another.
  const placeKey = `${MEMBER_TREATMENTS_LIST}:${memberId}`;
  const [searchText, setSearchText] = useKeptState(`${placeKey}:search`, '');
  // The text goes in as typed, while `searchTerm` is what the rows receive. The remaining fields,
  // such as `isLoading`, go to the table as `list`.
  const { rows, options, buildQuery, searchTerm, ...list } = useMemberTreatments(searchText);
  const { trackResultOpened } = useListSearchTracking(MEMBER_TREATMENTS_LIST, searchText);
  const { includeUnrealized } = options;
  // The right to edit depends on the doctor of the treatment, who is this member for the whole
  // list, so one check serves all rows.
  const canEdit = useCanEditTreatment()(memberId);
  const changeStatus = useChangeTreatmentStatus();
  // `payAhead` only has a visible effect if `layer` is rendered too, which is done after the
  // table.
  const { payAhead, layer } = useAdvance();
  // Memoized so that typing or a change elsewhere on the page does not hand the list a new
  // renderer. A value used inside but left out of the dependencies would leave rows with an
  // outdated callback or setting.
  const renderItem = useCallback(
    ({ item, index }: { item: MemberTreatmentRow; index: number }) => (
      <MemberTreatmentItem
        treatment={item}
        index={index}
        searchTerm={searchTerm}
        includeUnrealized={includeUnrealized}
        onOpen={trackResultOpened}
        // The treatments of archived patients are read-only.
        onStatusChange={canEdit && !item.patient_archived_at ? changeStatus : undefined}
        onPay={canPayMember ? openPayout : undefined}
        onPayAhead={canPayMember ? payAhead : undefined}
      />
    ),
    [searchTerm, includeUnrealized, trackResultOpened, canEdit, changeStatus, canPayMember, openPayout, payAhead],
  );
  return (
    <>
      <AccountTable
        rows={rows}
        list={list}
        renderItem={renderItem}
        columns={COLUMNS}
        placeKey={placeKey}
        search={{
          value: searchText,
          onChangeText: setSearchText,
          label: 'بحث في المعالجات',
          isDisabled: completelyEmptyTabs.treatments,
        }}
        pills={<MemberTabPills tab="treatments" isListRead={!list.isLoading} />}
        exported={{
          config: memberTreatmentsExportConfig(locale),
          // A function, while the filters below are a plain value worked out on each render. Those
          // get the unchanged `state`, including `unrealized`, unlike the table's own filters.
          whose: () => memberName,
          filters: memberTreatmentsExportFilters(state, searchText),
          // Reads with the query of the list instead of exporting `rows`, so the export keeps the
          // same filters and search without depending on what is loaded on the screen.
          fetchRows: (toItem, steps) =>
            fetchAllDatabaseListRows({ ...system, table: 'treatments', buildQuery, toItem, ...steps }),
        }}
        alert={
          <MemberOverpaidAlert
            {...options}
            isViewingSelf={isViewingSelf}
            onShowOverpaid={() => setState({ tPay: ['overpaid'] })}
          />
        }
        // The way in which shares are calculated is no filter: clearing these leaves it as it is.
        filters={{ ...state, unrealized: false }}
        hasFilters={hasTabFilters(state, 'treatments')}
        onClearFilters={() => setState(clearKeys(TREATMENTS_TAB_FILTER_KEYS))}
        name="المعالجات"
        empty={NO_TREATMENTS}
        testID="member-treatments"
      />
      {layer}
    </>
  );
}
