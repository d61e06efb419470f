/*
 * Shows documents as a grid or a list and connects selection, focus, menu, renaming and deletion
 * to them. The documents are sorted, grouped into rows and cut into lines of as many cells as the
 * measured width allows; the list renders these lines. Clicks, keys and the marquee change one
 * shared selection, which knows only the documents outside collapsed groups. Cells reach the
 * handlers through a ref that each render refills, while the menus and the selection bar share one
 * `operations` object.
 */
import type { LegendListRef } from '@legendapp/list/react-native';
import { useCallback, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { PageList } from '#/components/lists/PageList';
import { useIsTabInFront } from '#/components/tabs/tabInFront';
import { useMeasured } from '#/components/useMeasured';
import { useSystem } from '#/library/data/liveQueries';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { toggled } from '#/utils/toggled';
import type { ExplorerDocument } from '../ExplorerDocument';
import type { UploadAction } from '../transfers/uploadView';
import { EXPLORER_DEFAULTS } from './cellSizes';
import { DocumentRow } from './cells/DocumentRow';
import { type CellActions, CellActionsProvider } from './cells/explorerCells';
import { GridCell } from './cells/GridCell';
import { GroupHeading } from './cells/GroupHeading';
import { DocumentMenu, useDocumentMenu } from './DocumentMenu';
import { ExplorerBottomBar } from './ExplorerBottomBar';
import type { FileExplorerProps } from './FileExplorer.types';
import { buildRows } from './order/buildRows';
import { useExplorerLayoutPreferences, useExplorerOrderPreferences } from './order/explorerPreferences';
import { type SortKey, sortDocuments } from './order/sortDocuments';
import { SelectionBar } from './SelectionBar';
import { Marquee } from './selection/Marquee';
import { useFileExplorerSelection } from './selection/useFileExplorerSelection';
import { columnsFor, type ExplorerLine, toLines } from './toLines';
import { ExplorerToolbar } from './toolbar/ExplorerToolbar';
import { useCellFocus } from './useCellFocus';
import { useDeleteDocuments } from './useDeleteDocuments';
import type { DocumentOperations } from './useDocumentActions';
import { useExplorerKeys } from './useExplorerKeys';

/** The padding at both sides of a line together. */
const EDGES_PX = 32;
/** From this width, the grid has wider gaps, and the list has columns. */
const WIDE_FROM_PX = 720;
/** The height of the name below a thumbnail. */
const NAME_PX = 40;

/**
 * Stands outside the component so that the default is the same function in each render; otherwise
 * `canDelete` would be computed anew every time.
 */
const canWriteEveryDocument = () => true;
const NONE: ReadonlySet<string> = new Set();

const isHeading = ({ kind }: ExplorerLine) => kind === 'header';
const kindOf = ({ kind }: ExplorerLine) => kind;
/**
 * A line of documents goes by its first one: four documents in two columns give lines keyed by the
 * first and the third. The prefix keeps headings apart from document ids.
 */
const keyOf = (line: ExplorerLine) =>
  line.kind === 'header' ? `group:${line.groupKey}` : (line.documents[0] as ExplorerDocument).id;

/**
 * The date that a row shows follows the order: 'taken' and 'updated' show their own date. Any
 * other order, or a document without that date, falls back to the date of creation.
 */
const dateOf = (document: ExplorerDocument, sortBy: SortKey) =>
  ({ taken: document.taken_at, updated: document.updated_at })[sortBy as string] ?? document.created_at;

/**
 * A point in the middle of a cell, for a menu that is opened by keys and so has no pointer
 * position. A cell at left 100 and top 40, 80 wide and 60 high, gives 140 and 70.
 */
const centreOf = (cell: View) => {
  const { left, top, width, height } = cell.getBoundingClientRect();
  return new DOMRect(left + width / 2, top + height / 2, 0, 0);
};

/** A patient's documents in a grid or a list, where they can be opened, selected, renamed, deleted and shared. */
export function FileExplorer({
  documents,
  placeKey,
  isOfTreatment,
  canWrite = canWriteEveryDocument,
  addActions,
  floatingActions,
  header,
  bottomLeading,
  onOpen,
  onRename,
  onDelete,
  ...handlers
}: FileExplorerProps) {
  const { locale } = useLocale();
  const { ensureDocuments } = useSystem();
  const isInFront = useIsTabInFront();
  const { width, measured } = useMeasured('width');
  const { viewMode, cellSize } = useExplorerLayoutPreferences(EXPLORER_DEFAULTS);
  const { sortBy, groupBy } = useExplorerOrderPreferences({ allowTreatmentGrouping: !isOfTreatment });
  const isGrid = viewMode === 'grid';
  const isWide = (width ?? 0) >= WIDE_FROM_PX;
  // The gaps of 16 and 8 must agree with `gap-4` and `gap-2` in `renderItem`, or the computed
  // columns won't fit. A width of 720 is wide and leaves 688 for the cells and their gaps.
  const columns = isGrid ? columnsFor((width ?? 0) - EDGES_PX, cellSize, isWide ? 16 : 8) : 1;

  const [collapsed, setCollapsed] = useState(NONE);
  const sorted = useMemo(() => sortDocuments(documents, sortBy, locale), [documents, sortBy, locale]);
  // The time isn't a dependency: it is read only when the order, the grouping or the collapsed
  // groups change.
  const rows = useMemo(() => buildRows(sorted, groupBy, collapsed, Date.now()), [sorted, groupBy, collapsed]);
  const lines = useMemo(() => toLines(rows, columns), [rows, columns]);
  /** Without the documents of collapsed groups: nobody should delete what they don't see. */
  const shownIds = useMemo(() => rows.flatMap((row) => (row.kind === 'item' ? row.doc.id : [])), [rows]);
  // Returns the documents in the shown order, whatever the order of the ids, and leaves out ids
  // that no longer exist. The menu relies on this to notice that its document is gone.
  const documentsOf = (ids: ReadonlySet<string>) => sorted.filter(({ id }) => ids.has(id));

  const selection = useFileExplorerSelection(shownIds);
  const { selected, count } = selection;
  // Both are needed: the mode can be on with nothing selected yet, and a click with Ctrl selects
  // without turning the mode on.
  const isSelecting = selection.selectionMode || count > 0;

  const list = useRef<LegendListRef>(null);
  // A tab that isn't in front passes no id, so that it doesn't claim the focus from the one that
  // is.
  const { register, reach, takeBack, buttonOf } = useCellFocus(list, lines, isInFront ? selection.focusId : null);
  const [renamedId, setRenamedId] = useState<string>();
  const menu = useDocumentMenu();

  /** Moves the keyboard's focus to the document after the deleted ones. */
  const deleteAndGoOn = async (gone: readonly ExplorerDocument[]) => {
    const goneIds = new Set(gone.map(({ id }) => id));
    const isLeft = (id: string) => !goneIds.has(id);
    // Found before the deletion, while the ids still include the deleted ones. If the second of
    // four goes, the third is next; if the first and third go, the fourth. After the last one
    // there is nothing, so the last that is left is taken, or none if all go.
    const next = shownIds[shownIds.findLastIndex((id) => goneIds.has(id)) + 1] ?? shownIds.findLast(isLeft);
    await onDelete(gone);
    if (!next) return;
    selection.selectTo(next, 'focus');
    takeBack(next);
  };
  const { refusalOf, askToDelete } = useDeleteDocuments({ canWrite, onDelete: deleteAndGoOn });
  // One deletable document is enough to offer deletion. Whether the chosen ones may go is decided
  // when the user asks for it.
  const canDelete = useMemo(() => documents.some((document) => canWrite(document, 'delete')), [documents, canWrite]);

  const changeUpload = async ({ file_id }: ExplorerDocument, action: UploadAction) => {
    if (!file_id || action === 'none') return;
    const engine = await ensureDocuments();
    // The functions aren't called on `engine`, so they have to work without it as their `this`.
    await { pause: engine.pauseUpload, resume: engine.resumeUpload, retry: engine.retryUpload }[action](file_id);
  };
  const operations: DocumentOperations = {
    ...handlers,
    canWrite,
    onOpen,
    onSelect: isSelecting ? undefined : ({ id }) => selection.enterSelectionMode(id),
    // The name's field takes the focus, which it can't do until the menu has let go of it.
    onRename: ({ id }) => menu.runOnceGone(() => setRenamedId(id)),
    onUploadAction: changeUpload,
    onDelete: canDelete ? askToDelete : undefined,
    refusalOf,
  };

  // The cells get this ref, not its content. It stays the same object, so new handlers don't make
  // the cells render again; a cell has to read `current` when an event happens, or it calls
  // handlers with an outdated selection.
  const cellActions = useRef<CellActions>(null as never);
  cellActions.current = {
    register,
    open: onOpen,
    press: (document, { nativeEvent }) => {
      const { shiftKey, ctrlKey, metaKey } = nativeEvent as object as Partial<MouseEvent>;
      // Shift is asked first, so it selects a range even together with Ctrl. A press without these
      // keys opens the document only while nothing is being selected.
      if (shiftKey) selection.selectTo(document.id, 'range', shownIds);
      else if (isSelecting || ctrlKey || metaKey) selection.toggle(document.id);
      else onOpen(document);
    },
    hold: ({ id }) => (isSelecting ? selection.toggle(id) : selection.enterSelectionMode(id)),
    focus: (id) => selection.selectTo(id, 'focus'),
    blur: selection.blurFocus,
    openMenu: ({ id }, opener) => menu.open(id, opener),
    changeUpload: (document, action) => void changeUpload(document, action),
    rename: (document, name) => {
      // The field closes at once, without waiting for the new name to be saved.
      setRenamedId(undefined);
      void onRename(document, name);
    },
    stopRenaming: () => setRenamedId(undefined),
    takeFocusBack: takeBack,
  };

  useExplorerKeys({
    ids: shownIds,
    columns,
    selection,
    isSelecting,
    reach,
    openMenu: (id) => {
      // A document whose cell isn't mounted has no button to open the menu at, so nothing happens.
      const button = buttonOf(id);
      // The place is measured whenever it is asked for, so it stays right after scrolling.
      if (button) menu.open(id, { getBoundingClientRect: () => centreOf(button), focus: () => button.focus() });
    },
    onDelete: canDelete ? (ids) => askToDelete(documentsOf(new Set(ids))) : undefined,
  });

  // The tab or the group's heading already names the treatment, so the rows needn't.
  const isTreatmentKnown = isOfTreatment || groupBy === 'treatment';
  // What changes the look of a line must be among the dependencies, or the list keeps showing the
  // old one. The handlers needn't be, as the cells read them from the ref.
  const renderItem = useCallback(
    ({ item: line, isPinned }: { item: ExplorerLine; isPinned?: boolean }) => {
      if (line.kind === 'header') {
        // Works on the latest set, so the callback doesn't depend on `collapsed`.
        const toggle = (key: string) => setCollapsed((keys) => toggled(keys, key));
        return <GroupHeading group={line} onToggle={toggle} isPinned={isPinned} />;
      }
      // `isSelected` is undefined, not false, while nothing is being selected: the cell then isn't
      // a toggle at all. `key` is taken out again below, because React wants it passed by itself
      // and not in a spread.
      const cells = line.documents.map((document) => ({
        key: document.id,
        document,
        isSelected: isSelecting ? selected.has(document.id) : undefined,
        isRenaming: document.id === renamedId,
      }));
      if (!isGrid) {
        const look = { isOdd: line.isOdd, hasColumns: isWide, isTreatmentKnown };
        return cells.map(({ key, ...cell }) => (
          <DocumentRow key={key} {...cell} {...look} date={dateOf(cell.document, sortBy)} />
        ));
      }
      // With four columns and ten documents, the third line has two cells and two empty places.
      return (
        <View className={mergeClasses('flex-row gap-2 px-edge py-2', isWide && 'gap-4')}>
          {cells.map(({ key, ...cell }) => (
            <GridCell key={key} {...cell} />
          ))}
          {/* Empty places, so that the last line's cells are as wide as all others. */}
          {Array.from({ length: columns - cells.length }, (_, place) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: empty places are all alike
            <View key={place} className="flex-1" />
          ))}
        </View>
      );
    },
    [isGrid, columns, isWide, isTreatmentKnown, sortBy, isSelecting, selected, renamedId],
  );

  // The list waits for the measured width, from which the columns follow. `areAllSelected` also
  // asks for a count above zero, because `every` is true for an empty list. `listKey` changes with
  // the layout, order and grouping, but not with the selection. The marquee finds cells by the
  // start of their mark, which must stay the same as the one the cells carry.
  return (
    <View {...measured} className="flex-1">
      {width !== undefined && (
        <CellActionsProvider value={cellActions}>
          <PageList
            ref={list}
            rows={lines}
            keyOf={keyOf}
            renderItem={renderItem}
            getItemType={kindOf}
            isHeading={groupBy === 'none' ? undefined : isHeading}
            estimatedItemSize={isGrid ? cellSize + NAME_PX : 56}
            placeKey={placeKey}
            listKey={`${viewMode}:${sortBy}:${groupBy}`}
            ListHeaderComponent={header}
            toolbar={
              isSelecting ? (
                <SelectionBar
                  selected={documentsOf(selected)}
                  areAllSelected={count > 0 && shownIds.every((id) => selected.has(id))}
                  onSelectAll={() => selection.selectAll(shownIds)}
                  onClear={selection.clearSelection}
                  onClose={selection.exitSelectionMode}
                  onMenu={(button) => menu.open([...selected][0] ?? '', button)}
                  operations={operations}
                />
              ) : (
                <ExplorerToolbar
                  isOfTreatment={isOfTreatment}
                  addActions={addActions}
                  onSelect={documents.length > 0 ? () => selection.enterSelectionMode() : undefined}
                />
              )
            }
            testID="patient-documents"
          />
          <DocumentMenu
            menu={menu}
            // The menu of a selected document is for all that are selected.
            documents={documentsOf(selected.has(menu.id ?? '') ? selected : new Set([menu.id ?? '']))}
            operations={operations}
          />
        </CellActionsProvider>
      )}
      {!isSelecting && floatingActions}
      <ExplorerBottomBar
        leading={bottomLeading}
        totalCount={documents.length}
        selectedCount={count}
        isActiveTab={isInFront}
      />
      <Marquee area={measured.ref} mark="explorer-item-" isEnabled={isInFront} onHits={selection.setSelectedIds} />
    </View>
  );
}
