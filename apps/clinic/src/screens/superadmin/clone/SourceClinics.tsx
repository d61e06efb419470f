/*
 * Renders a searchable checkbox list in a form field whose choice belongs to the parent: chosen
 * comes in, and an accepted press sends a whole new array back through onChange. Typed text
 * settles, is trimmed and becomes the key of the query. Its results are merged with the chosen
 * clinics that they lack, so one list shows both. The only state held here is the typed text and
 * whether the last press was refused for exceeding the cap.
 */
import { type ClonableOrganization, MAX_CLONED_CLINICS } from '@quorvelane/superadmin-db/clones';
import { useCallback, useState } from 'react';
import { View } from 'react-native';
import { CheckboxBox } from '#/components/Checkbox';
import { Field } from '#/components/Field';
import { ListSearchInput } from '#/components/ListSearchInput';
import { LoadingState } from '#/components/LoadingState';
import { InnerList } from '#/components/lists/InnerList';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { Text } from '#/components/Text';
import { useNumberFormat } from '#/components/useNumberFormat';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import { isUnansweredQuery, NoAnswerState } from '../frame/NoAnswerState';
import { useSettledText } from '../frame/useSettledText';
import { CLINICS_IN_SIGHT } from '../users/clinicsInSight';
import { useClonableOrganizations } from './cloneData';
import { CLONE_COPY, selectedClinicsLabel } from './cloneTexts';

const copy = CLONE_COPY.organizations;
const LARGEST_HEIGHT = 340;
const keyOf = ({ id }: ClonableOrganization) => id;

type Props = {
  chosen: readonly ClonableOrganization[];
  onChange: (chosen: ClonableOrganization[]) => void;
  /** What is wrong with the choice. */
  error?: string;
};

/** Chooses up to five clinics. They stay chosen and visible during further searches. */
export function SourceClinics({ chosen, onChange, error }: Props) {
  const { formatNumber } = useNumberFormat();
  const canSeeAll = usePlatformCan()({ on: 'organizations', action: 'read_all' });
  const [text, setText] = useState('');
  const [isOverCap, setIsOverCap] = useState(false);
  // Trimming after settling leaves the input as typed, while a trailing space doesn't change the
  // query key and so starts no new request.
  const search = useSettledText(text).trim();
  const query = useClonableOrganizations(search, true);
  const found = query.data?.data ?? [];
  // With A and B chosen and B and C found, this is A, and the list shows A, B, C. Leaving B in
  // would give two rows the same key.
  const kept = chosen.filter(({ id }) => !found.some((clinic) => clinic.id === id));

  const toggle = useCallback(
    (clinic: ClonableOrganization) => {
      const others = chosen.filter(({ id }) => id !== clinic.id);
      // Equal lengths mean the clinic was not among the chosen: from three chosen, others has
      // three when one is added and two when one is removed. Only an addition can exceed the cap,
      // so removal still works when the choice is full.
      const isAdded = others.length === chosen.length;
      const isTooMany = isAdded && chosen.length >= MAX_CLONED_CLINICS;
      // Set on every press, so the next accepted one clears the message. A refused press never
      // reaches the parent, whose own error can't report it.
      setIsOverCap(isTooMany);
      if (!isTooMany) onChange(isAdded ? [...chosen, clinic] : others);
    },
    [chosen, onChange],
  );
  // Gets a new identity when chosen changes, and also serves as extraData, so that rows redraw
  // their checkboxes although their items are the same.
  const renderItem = useCallback(
    ({ item, index }: { item: ClonableOrganization; index: number }) => (
      <SourceClinicRow
        clinic={item}
        isChosen={chosen.some(({ id }) => id === item.id)}
        variant={index % 2 ? 'odd' : 'even'}
        onPress={toggle}
      />
    ),
    [chosen, toggle],
  );
  // An empty answer counts only if it belongs to the current search. While the placeholder data of
  // an earlier search is empty, loading is shown instead of the text for no results; placeholder
  // rows that exist stay in place.
  return (
    <Field
      label={copy.label}
      error={isOverCap ? copy.overCap : error}
      helper={selectedClinicsLabel(chosen.length, formatNumber)}
    >
      {() => (
        <View className="gap-2">
          <View className="flex-row">
            <ListSearchInput
              placeholder={copy.placeholder}
              value={text}
              onChangeText={setText}
              isBusy={query.isFetching}
              className="max-w-none"
              testID="clone-search"
            />
          </View>
          {!canSeeAll && <Text className="text-typography-500 text-xs">{CLINICS_IN_SIGHT}</Text>}
          <View className="overflow-hidden rounded-lg border border-outline-200">
            {kept.length + found.length > 0 && (
              <InnerList
                label={copy.label}
                maxHeight={LARGEST_HEIGHT}
                data={[...kept, ...found]}
                keyExtractor={keyOf}
                renderItem={renderItem}
                extraData={renderItem}
                estimatedItemSize={56}
                keyboardShouldPersistTaps="handled"
              />
            )}
            {isUnansweredQuery(query) ? (
              <NoAnswerState query={query} title="تعذّر تحميل العيادات" />
            ) : !query.data || (found.length === 0 && query.isPlaceholderData) ? (
              <LoadingState />
            ) : (
              found.length === 0 && (
                <Text className="p-4 text-center text-sm text-typography-500">
                  {search ? copy.noResults : copy.noneInScope}
                </Text>
              )
            )}
          </View>
        </View>
      )}
    </Field>
  );
}

type RowProps = {
  clinic: ClonableOrganization;
  isChosen: boolean;
  variant: 'odd' | 'even';
  onPress: (clinic: ClonableOrganization) => void;
};

function SourceClinicRow({ clinic, isChosen, variant, onPress }: RowProps) {
  const { formatNumber } = useNumberFormat();
  const { id, name, ownerName, city, patientCount } = clinic;
  // Is false for a clinic without patients, which filter(Boolean) then drops like a missing owner
  // or city, so no separator is left dangling.
  const size = patientCount > 0 && `${CLONE_COPY.review.patients}: ${formatNumber(patientCount)}`;
  const facts = [ownerName, city, size].filter(Boolean).join(' · ');
  return (
    <ListDetailItem
      testID={`clone-clinic-${id}`}
      variant={variant}
      isChecked={isChosen}
      media={<CheckboxBox isChecked={isChosen} />}
      main={name}
      sub={facts && <Text className="text-typography-500 text-xs">{facts}</Text>}
      onPress={() => onPress(clinic)}
    />
  );
}
