/*
 * Lets the owner choose services and prices from a catalogue, add others, and store them when the
 * surrounding screen calls `submit`. The rows come from the memory of an earlier visit or else
 * from the catalogue, and then live in one form array that all sections share. `FormFrame`
 * connects this form with the outside: it provides the handle, reports the footer's state and
 * remembers the rows after changes. A save records which treatment types belong to this step, so
 * that a later one can archive them when they are unticked. That is why a clinic may go on with
 * nothing chosen after an earlier save, but not before.
 */
import type { Enum } from '@quorvelane/domain/enums';
import { type Ref, useEffect, useEffectEvent, useImperativeHandle, useState } from 'react';
import { useForm } from 'react-final-form';
import { View } from 'react-native';
import { Accordion } from '#/components/Accordion';
import { Button, ButtonText } from '#/components/Button';
import { EnhancedForm, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { FormError } from '#/components/forms/fieldKit/FormLayer';
import { useFieldErrors } from '#/components/forms/fieldKit/useFieldErrors';
import { useFormValue } from '#/components/forms/fieldKit/useFormValue';
import { useIsSubmitting } from '#/components/forms/fieldKit/useIsSubmitting';
import { saveForm } from '#/components/forms/fieldKit/useSubmitProps';
import { type CurrencyOption, useCurrencyOptionsForRecord } from '#/components/money/currencyOptions';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { useSystem } from '#/library/data/liveQueries';
import { useEnabledCurrencies } from '#/library/locale/clinicCurrencies';
import { useLocale } from '#/library/locale/LocaleProvider';
import type { ReaderGender } from '#/library/user/gendered';
import { useNullableUser } from '#/library/user/userContext';
import {
  type OnboardingServiceRow,
  onboardingServicesMemory,
} from '#/records/services/publicServices/onboardingServicesMemory';
import {
  hidePublicServicesInBackground,
  showPublicServicesInBackground,
} from '#/records/services/publicServices/setPublicServicesInBackground';
import { createId } from '#/utils/createId';
import { onboardingCopy } from '../onboardingCopy';
import { StepHeading } from './StepHeading';
import { FooterReporter, type StepFooter } from './services/FooterReporter';
import { ServiceFields } from './services/ServiceFields';
import { ServiceSection } from './services/ServiceSection';
import { saveOnboardingServices } from './services/saveOnboardingServices';
import { type CatalogueCategory, SERVICE_CATALOGUE } from './services/serviceCatalogue';
import { catalogueRows, isChosen, isNamed, type ServicesFormValues } from './services/serviceRows';
import { useSuggestionBasis } from './services/useSuggestionBasis';

export type { StepFooter };

type Props = {
  /** The new clinic: nothing is written into another one. */
  organizationId: string;
  /** Null until the services are shown. */
  handleRef: Ref<{ submit: () => unknown }>;
  /** Called after a successful save. */
  onSaved: () => unknown;
  onFooterChange: (footer: StepFooter) => void;
  gender: ReaderGender;
};

/** The clinic's services and prices, chosen from what most clinics offer. */
export function ServicesPresetStep(props: Props) {
  const { organizationId, onFooterChange, gender } = props;
  const { userId } = useNullableUser();
  const { numberFormatter } = useLocale();
  const basis = useSuggestionBasis(organizationId);
  // Serves while the basis is still loading or lists no currency; dollars are the last resort.
  const fallbackCurrency = useEnabledCurrencies()[0] ?? 'USD';
  const currency = (basis.ready && basis.enabledCurrencies[0]) || fallbackCurrency;

  // Set only once: rows that arrive later must not change the list while the user works on it.
  const [rows, setRows] = useState<OnboardingServiceRow[]>();
  // Sets state while rendering, which React allows for a component's own state: it renders again
  // at once. The check for missing `rows` ends this after one round. Without a user nothing is
  // chosen, as the memory is kept per user.
  if (!rows && userId) {
    // Remembered rows win over the catalogue and needn't wait for the suggestions, since they
    // contain their own prices and currencies.
    const remembered = onboardingServicesMemory.get(userId, organizationId)?.rows;
    // Copied, so that the state doesn't share its array with the memory.
    if (remembered) setRows([...remembered]);
    else if (basis.ready) setRows(catalogueRows({ ...basis, currency }));
  }
  const copy = onboardingCopy(gender);
  return (
    <View className="gap-2">
      <StepHeading
        title={copy.servicesQuestion}
        note="اخترنا الأكثر شيوعًا، مع أسعار مقترحة حين نعرفها. يمكنك تعديل كل شيء لاحقًا."
      />
      {rows && userId ? (
        <ServicesForm {...props} {...{ userId, initialRows: rows, currency }} />
      ) : (
        <View role="status" className="items-center gap-3 py-12">
          <Spinner />
          <Text className="text-sm text-typography-600">نُجهّز الخدمات المقترحة…</Text>
          <FooterReporter
            selectedCount={0}
            busy={false}
            formatNumber={numberFormatter.format}
            onFooterChange={onFooterChange}
          />
        </View>
      )}
    </View>
  );
}

type FormProps = Props & {
  userId: string;
  initialRows: OnboardingServiceRow[];
  /** The currency of services that the user adds. */
  currency: Enum<'Currency'>;
};

function ServicesForm({ organizationId, userId, initialRows, currency, onSaved, gender, ...props }: FormProps) {
  const { db } = useSystem();
  // Held in state so that the form gets the same object on each render. `dirty` is measured
  // against these values, and `FormFrame` relies on that.
  const [initialValues] = useState<ServicesFormValues>({ rows: initialRows });
  // The treatment types that earlier saves of this step stored. A function, because a save
  // replaces the list in the memory and the next reader needs the new one.
  const ownedIds = () => onboardingServicesMemory.get(userId, organizationId)?.ownedTreatmentTypeIds ?? [];
  // Callers that pass only rows keep the ids already known; dropping them would make the step
  // forget which services it may take back. Rows without a name are not kept, so an abandoned one
  // is gone on return.
  const remember = (rows: readonly OnboardingServiceRow[], ownedTreatmentTypeIds = ownedIds()) =>
    onboardingServicesMemory.set(userId, organizationId, { rows: rows.filter(isNamed), ownedTreatmentTypeIds });

  // Stores the chosen rows, then remembers the result, then adapts the public services, and only
  // then reports success. If storing fails, none of the later steps happen and the form shows its
  // failure text.
  const save = async ({ rows }: ServicesFormValues) => {
    const chosen = rows.filter(isChosen);
    // Enter submits the form even while the button is disabled.
    if (chosen.length === 0 && ownedIds().length === 0) return;
    const saved = await saveOnboardingServices(db, {
      organizationId,
      rows: chosen.map(({ category, ...row }) => ({
        ...row,
        categoryName: SERVICE_CATALOGUE.find(({ key }) => key === category)?.name ?? null,
      })),
      ownedTreatmentTypeIds: ownedIds(),
    });
    // Remembered first, because the change of the public services below stores a copy of it.
    remember(rows, saved.ownedTreatmentTypeIds);
    // Decided by what is chosen now, not by what changed: one ticked service is enough to hide the
    // public ones, and none brings them back.
    const changePublicServices = chosen.length > 0 ? hidePublicServicesInBackground : showPublicServicesInBackground;
    // Not awaited: the user moves on while this runs.
    void changePublicServices(organizationId, { userId });
    onSaved();
  };
  return (
    <EnhancedForm
      initialValues={initialValues}
      onSubmit={(values: FormValues) => save(values as ServicesFormValues)}
      failure={onboardingCopy(gender).servicesSaveFailed}
    >
      <FormFrame {...props} remember={remember} canSaveNone={ownedIds().length > 0} />
      <Categories currency={currency} />
      <FormError />
    </EnhancedForm>
  );
}

/**
 * `canSaveNone` is true once an earlier save has stored services, as taking all of them back is
 * then a change worth saving.
 */
type FrameProps = Pick<Props, 'handleRef' | 'onFooterChange'> & {
  canSaveNone: boolean;
  remember: (rows: readonly OnboardingServiceRow[]) => void;
};

/** Reports the form's state to the frame around the step, and keeps its rows on the device. */
function FormFrame({ handleRef, onFooterChange, canSaveNone, remember }: FrameProps) {
  const form = useForm();
  const { numberFormatter } = useLocale();
  // Reduced to a number, since the footer needs only the count and not the rows.
  const selectedCount = useFormValue<OnboardingServiceRow[], number>(
    'rows',
    (rows) => rows?.filter(isChosen).length ?? 0,
  );
  const canSave = selectedCount > 0 || canSaveNone;
  // Submitting goes through the form object, which holds the current values itself, so the handle
  // needs renewing only for another form.
  useImperativeHandle(handleRef, () => ({ submit: () => saveForm(form) }), [form]);
  // Kept with each change, not only when it is saved, for users who go back a step or reload the page.
  const rememberRows = useEffectEvent(remember);
  // Depends on the form alone. `remember` is a new function on each render, and reading it through
  // the effect event uses the latest one without subscribing again.
  useEffect(() => {
    // A change that is taken back leaves the form as it began, but not what was kept.
    let isChanged = false;
    // The returned function ends the subscription when the step closes. Final Form also calls the
    // listener once on subscribing; the form isn't dirty then, so merely opening the step stores
    // nothing.
    return form.subscribe(
      ({ values, dirty }) => {
        // Stays true after the first change. Ticking a service makes the form dirty and remembers
        // the tick; unticking it makes the form clean again, yet the rows are still written and
        // replace the remembered tick.
        isChanged ||= dirty === true;
        if (isChanged) rememberRows(values.rows);
      },
      { values: true, dirty: true },
    );
  }, [form]);
  return (
    <FooterReporter
      selectedCount={selectedCount}
      busy={useIsSubmitting()}
      canSave={canSave}
      formatNumber={numberFormatter.format}
      onFooterChange={onFooterChange}
    />
  );
}

function Categories({ currency }: { currency: Enum<'Currency'> }) {
  const currencyOptions = useCurrencyOptionsForRecord();
  // Only the names of the fields matter to the sections, such as `rows[3].name`; the messages
  // appear at the fields.
  const errors = Object.keys(useFieldErrors());
  return (
    <Accordion initiallyOpened={['prevention']}>
      {SERVICE_CATALOGUE.map((category) => (
        <Category key={category.key} {...{ category, currency, currencyOptions, errors }} />
      ))}
    </Accordion>
  );
}

type CategoryProps = {
  category: CatalogueCategory;
  currency: Enum<'Currency'>;
  currencyOptions: readonly CurrencyOption[];
  /** The fields with an error. */
  errors: readonly string[];
};

/**
 * One section of the shared array. It finds its rows by category key but addresses them by their
 * place in the whole array, because the form's fields are named after that place.
 */
function Category({ category: { key, name }, currency, currencyOptions, errors }: CategoryProps) {
  const form = useForm<ServicesFormValues>();
  const { numberFormatter } = useLocale();
  // One string, which changes only when a service is added or removed: typing in a field doesn't render the list again.
  const places = useFormValue<OnboardingServiceRow[], string>('rows', (rows) =>
    (rows ?? []).flatMap((row, index) => (row.category === key ? `${index} ${row.id}` : [])).join(),
  ).split(',');
  // Counts each ticked row of the section, including an added one that has no name yet.
  const selectedCount = useFormValue<OnboardingServiceRow[], number>(
    'rows',
    (rows) => rows?.filter((row) => row.category === key && row.selected).length ?? 0,
  );
  // Appends to the end of the shared array, so the places of existing rows don't shift and the new
  // service comes last in its section. It starts ticked, without a price, in the clinic's
  // currency.
  const add = () =>
    form.mutators.push?.('rows', {
      id: createId(),
      category: key,
      preset: false,
      name: '',
      selected: true,
      amount: null,
      currency,
      unit: null,
    } satisfies OnboardingServiceRow);
  // Turns the string back into places and ids: `4 a,7 b` gives place 4 with id `a` and place 7
  // with id `b`. This relies on ids without spaces or commas.
  const rows = places.map((place) => {
    const [index = '', id = ''] = place.split(' ');
    return { index: Number(index), id };
  });
  // An error belongs to this section if its field starts with one of these places. The closing
  // bracket is part of the comparison, so `rows[1]` doesn't match `rows[12].name`. The id serves
  // as the key, so deleting a service doesn't hand its fields to the next one.
  return (
    <ServiceSection
      value={key}
      title={name}
      summary={`${numberFormatter.format(selectedCount)} من ${numberFormatter.format(rows.length)}`}
      hasChosen={selectedCount > 0}
      hasError={rows.some(({ index }) => errors.some((field) => field.startsWith(`rows[${index}]`)))}
    >
      {rows.map(({ id, index }) => (
        <ServiceFields key={id} {...{ id, index, currencyOptions }} />
      ))}
      <Button variant="link" size="sm" className="self-start px-0" testID={`add-service-${key}`} onPress={add}>
        <ButtonText>+ إضافة خدمة جديدة</ButtonText>
      </Button>
    </ServiceSection>
  );
}
