/*
 * Lists records with a name and a colour, and opens one form for both adding and editing them. The
 * caller supplies the rows, the texts, the fields, the write and the menu of each row, so no
 * database access happens here. An add or edit button opens the form through `useCatalogueForm`;
 * its submit passes through `saveUnlessTaken`, which compares the name with `rows` before it calls
 * the caller's `save`. The id that comes back is marked, and the row with that id is drawn as
 * active for a moment.
 */
import Plus from 'lucide-react-native/icons/plus';
import type { ComponentType } from 'react';
import { View } from 'react-native';
import { ArchivableName } from '#/components/ArchivedBadge';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { FabPlaceholder } from '#/components/floating/FabPlaceholder';
import { FabProvider } from '#/components/floating/FabProvider';
import { FabSlot } from '#/components/floating/FabSlot';
import { BottomSheetFab } from '#/components/floating/MultipleFab';
import type { NameAndColorFormProps } from '#/components/forms/fieldKit/NameAndColorForm';
import type { IconComponent } from '#/components/Icon';
import { ActionsMenu, type MenuAction } from '#/components/layers/ActionsMenu';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { NoRows } from '#/components/lists/NoRows';
import { ShortList } from '#/components/lists/ShortList';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { ColoredOptionIcon } from '#/components/pills/ColoredOptionIcon';
import { SettingsPage } from '#/components/SettingsPage';
import { useIsTouch } from '#/components/viewport';
import { useCan } from '#/library/permissions/useCan';
import { TakenNameError } from '#/utils/TakenNameError';
import { EditButton } from '../EditButton';
import { CatalogueFormLayer, type SaveNamed } from './CatalogueFormLayer';
import { type NamedRow, useCatalogueForm } from './useCatalogueForm';

/**
 * A row without `isArchived` counts as current: it is drawn at full opacity and keeps its edit
 * button.
 */
export type CatalogueRow = NamedRow & { isArchived?: boolean };

type Props = {
  title: string;
  icon: IconComponent;
  /** The resource whose permissions the page's buttons require. */
  resource: 'chairs' | 'expense_categories';
  /**
   * `takenByArchived` replaces `taken` when only archived rows hold the name. Without it, `taken`
   * serves both cases.
   */
  texts: { add: string; edit: string; none: string; why: string; taken: string; takenByArchived?: string };
  rows: readonly CatalogueRow[];
  /** The state of the live query that reads `rows`. */
  list: { isLoading: boolean; error: unknown; refresh: () => Promise<unknown> };
  form: ComponentType<NameAndColorFormProps>;
  /**
   * Gets the label already trimmed and an empty colour as null. It must resolve to the row's id,
   * because that is what the list highlights.
   */
  save: SaveNamed;
  /** The entries of a row's menu. */
  actionsFor: (row: CatalogueRow) => MenuAction[];
  scope: string;
  /**
   * The stem of the test ids: `chair` gives `add-chair`, `edit-chair-window`, `chair-menu-window`
   * and `chair-form`.
   */
  testID: string;
};

/** A page of records that have a name and a colour, such as chairs or expense categories. */
export const CataloguePage = (props: Props) => (
  <FabProvider>
    <Catalogue {...props} />
  </FabProvider>
);

function Catalogue({
  title,
  icon,
  resource,
  texts,
  rows,
  list: { isLoading, error, refresh },
  form: content,
  save,
  actionsFor,
  scope,
  testID,
}: Props) {
  const isTouch = useIsTouch();
  const form = useCatalogueForm();
  // Needed for the empty state, whose button is a plain action and not a `ProtectedButton`, so the
  // permission has to be asked for here.
  const { ok: canAdd } = useCan({ on: resource, action: 'add' });
  // Shared by the header's button and the floating one. `isTouch` lets just one of the two be
  // rendered, so they can have the same test id.
  const add = { ability: { on: resource, action: 'add' }, onPress: form.add, testID: `add-${testID}` };

  // Throws at once when the name is taken, instead of returning a rejected promise. The form layer
  // awaits this call inside its `try`, so both kinds of failure reach the same `catch`.
  const saveUnlessTaken: SaveNamed = (values, editId) => {
    // Stored labels are trimmed because `values.label` arrives trimmed: a stored `Room 1 ` clashes
    // with a typed `Room 1`. Case counts, and a null label matches nothing.
    const others = rows.filter(({ id, label }) => id !== editId && label?.trim() === values.label);
    // A row that already shares its name with another can still be saved under it, for example to
    // change only the colour. When adding, `editId` is null and matches no row, so a namesake is
    // refused.
    const keepsName = rows.some(({ id, label }) => id === editId && label?.trim() === values.label);
    if (others.length > 0 && !keepsName) {
      // `every` would be true for an empty list, but `others` has at least one row here. With one
      // archived and one current namesake it is false, and the general text is used.
      const isHidden = others.every(({ isArchived }) => isArchived);
      throw new TakenNameError((isHidden && texts.takenByArchived) || texts.taken);
    }
    return save(values, editId);
  };

  return (
    <View className="flex-1">
      <SettingsPage
        title={title}
        headerRight={() =>
          !isTouch && (
            <ProtectedButton {...add} size="sm">
              <ButtonIcon as={Plus} />
              <ButtonText>{texts.add}</ButtonText>
            </ProtectedButton>
          )
        }
      >
        <ShortList>
          {rows.map((row, index) => (
            <ListDetailItem
              key={row.id}
              testID={`${testID}-${row.id}`}
              variant={index % 2 === 0 ? 'even' : 'odd'}
              isActive={row.id === form.savedId}
              media={
                <ColoredOptionIcon
                  as={icon}
                  hexColor={row.hex_color}
                  className={row.isArchived ? 'size-5 opacity-60' : 'size-5'}
                />
              }
              name={row.label ?? undefined}
              main={<ArchivableName text={row.label} isArchived={row.isArchived} />}
              wrapMainWithText={false}
              actions={
                <>
                  {!row.isArchived && (
                    <EditButton
                      ability={{ on: resource, action: 'edit' }}
                      label="تعديل"
                      onPress={() => form.edit(row)}
                      testID={`edit-${testID}-${row.id}`}
                    />
                  )}
                  <ActionsMenu place="row" actions={actionsFor(row)} testID={`${testID}-menu-${row.id}`} />
                </>
              }
            />
          ))}
        </ShortList>
        {rows.length === 0 && (
          <NoRows
            name={title}
            icon={stateIcon(icon)}
            list={{ isLoading, error, reload: refresh }}
            isFiltered={false}
            onClearFilters={() => {}}
          >
            <NonIdealState
              icon={stateIcon(icon)}
              title={texts.none}
              subtitle={texts.why}
              action={canAdd && !isTouch ? { label: texts.add, icon: Plus, onPress: form.add } : undefined}
            />
          </NoRows>
        )}
        <FabPlaceholder />
        {isTouch && (
          <ProtectedButton
            {...add}
            as={BottomSheetFab}
            effect="deny"
            icon={Plus}
            label={texts.add}
            placement="bottom left"
          />
        )}
      </SettingsPage>
      <FabSlot />
      <CatalogueFormLayer
        form={form}
        title={form.editId ? texts.edit : texts.add}
        rows={rows}
        content={content}
        save={saveUnlessTaken}
        scope={scope}
        testID={`${testID}-form`}
      />
    </View>
  );
}
