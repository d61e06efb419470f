/*
 * Tests TreatmentDurationMemory inside a form and against a test clinic's database: which duration
 * it offers when a treatment is chosen, and which one it stores for the treatment's service.
 * beforeEach stores the treatments and the remembered durations, and open shows the form with one
 * hour unless a test says otherwise. Tests then change values, let the database work finish with
 * settled or waitFor, and compare the form through duration or the table through remembered. The
 * shared form variable is set when Fields renders, so the form must be shown before it is changed.
 */
import { act, waitFor } from '@testing-library/react';
import type { FormApi } from 'final-form';
import { useEffect } from 'react';
import { useField, useForm } from 'react-final-form';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { EnhancedForm, type FormValues } from '#/components/forms/fieldKit/EnhancedForm';
import { openTestClinic } from '#test/openTestClinic';
import { TreatmentDurationMemory } from './TreatmentDurationMemory';

const TABLE = 'treatment_type_organization_customizations';

let clinic: Awaited<ReturnType<typeof openTestClinic>>;
/**
 * Stores a remembered duration for a service. Just the id "elsewhere" puts the row into another
 * clinic.
 */
const remember = (id: string, serviceId: string, minutes: number | null, created_at = '2026-01-01') =>
  clinic.db
    .insertInto(TABLE)
    .values({
      id,
      treatment_type_id: serviceId,
      organization_id: id === 'elsewhere' ? 'other clinic' : 'clinic',
      default_duration_minutes: minutes,
      created_at,
    } as never)
    .execute();
beforeEach(async () => {
  clinic = await openTestClinic();
  // Treatment ids with their services. The treatment unnamed has no service, and cleaning has one
  // for which no duration is stored.
  const services = { filling: 'filling', crown: 'crown', check: 'check', unnamed: null, cleaning: 'cleaning' };
  for (const [id, treatment_type_id] of Object.entries(services)) {
    await clinic.db
      .insertInto('treatments')
      .values({ id, treatment_type_id } as never)
      .execute();
  }
  // Another clinic's ten minutes for the same service: crown must still offer this clinic's 90.
  await remember('elsewhere', 'crown', 10);
  await remember('filling row', 'filling', 45);
  await remember('crown row', 'crown', 90);
  // A stored zero is no usable duration, so nothing is offered for it.
  await remember('check row', 'check', 0);
});
afterEach(() => clinic.close());

let form: FormApi<FormValues>;
/**
 * Registers the duration fields, because the form keeps a touched state only for registered
 * fields.
 */
const Fields = () => {
  form = useForm();
  useField('duration_hours');
  useField('duration_minutes');
  return null;
};
const open = (initialValues: FormValues = {}, isDurationSet?: boolean) =>
  clinic.show(
    <EnhancedForm initialValues={{ duration_hours: 1, duration_minutes: 0, ...initialValues }} onSubmit={() => {}}>
      <Fields />
      <TreatmentDurationMemory isDurationSet={isDurationSet} />
    </EnhancedForm>,
  );
/**
 * The batch lets subscribers see all values at once. Going from 1:00 to 0:20 one field at a time
 * would show them 0:00 in between.
 */
const change = (values: FormValues) =>
  act(async () => {
    form.batch(() => Object.entries(values).forEach(([name, value]) => void form.change(name, value)));
  });
/**
 * Splits the minutes as the form does: 120 becomes 2 and 0. The fields are not blurred, so they
 * don't become touched.
 */
const typeMinutes = async (minutes: number) => {
  await change({ duration_hours: Math.floor(minutes / 60), duration_minutes: minutes % 60 });
};
/** Waits until all reads and writes that were under way have finished. */
const settled = async () => {
  // One turn is not enough, because the work is a chain: the service is read first, then its
  // duration, and only then is anything filled in or written.
  for (let turn = 0; turn < 20; turn++) await act(() => clinic.db.selectFrom(TABLE).select('id').execute());
};
const duration = () => {
  const { duration_hours, duration_minutes } = form.getState().values;
  return [duration_hours, duration_minutes];
};
/**
 * Returns this clinic's rows for the service, oldest first. As a list, it also reveals a second
 * row where one is expected.
 */
const remembered = async (serviceId: string) => {
  const rows = clinic.db.selectFrom(TABLE).select('default_duration_minutes as minutes').orderBy('created_at');
  const ofClinic = rows.where('organization_id', '=', 'clinic').where('treatment_type_id', '=', serviceId);
  return (await ofClinic.execute()).map(({ minutes }) => minutes);
};

// The 45 minutes of filling become 0:45 and the 90 of crown 1:30. The other three have nothing to
// offer and keep the initial 1:00.
it.each([
  ['filling', [0, 45]],
  ['crown', [1, 30]],
  ['check', [1, 0]],
  ['unnamed', [1, 0]],
  ['cleaning', [1, 0]],
])('offers for the treatment %s the duration %j', async (treatment_id, expected) => {
  await open();
  await change({ treatment_id });
  await settled();
  expect(duration()).toEqual(expected);
});

/**
 * Chooses values in an effect. Placed before TreatmentDurationMemory, its effect runs first, so
 * the change is made before the memory subscribes to the form.
 */
const Quick = ({ chosen }: { chosen: FormValues }) => {
  const { batch, change } = useForm();
  useEffect(
    () => batch(() => Object.entries(chosen).forEach(([name, value]) => void change(name, value))),
    [batch, change, chosen],
  );
  return null;
};

// In the first case the minutes still equal the initial 60, so 45 is offered. In the second they
// are already 80, which counts as entered and stays.
it.each([
  ['offers the duration of a treatment that was chosen before it was there', {}, [0, 45]],
  ['keeps a duration that was entered with it', { duration_minutes: 20 }, [1, 20]],
])('%s', async (_case, more, expected) => {
  await clinic.show(
    <EnhancedForm initialValues={{ duration_hours: 1, duration_minutes: 0 }} onSubmit={() => {}}>
      <Fields />
      <Quick chosen={{ treatment_id: 'filling', ...more }} />
      <TreatmentDurationMemory />
    </EnhancedForm>,
  );
  await settled();
  expect(duration()).toEqual(expected);
});

it('does not replace a duration that somebody entered, or with which the form was opened', async () => {
  await open({ treatment_id: 'filling' });
  await settled();
  // The treatment with which the form opened is no change, so its 45 minutes are not offered.
  expect(duration()).toEqual([1, 0]);
  // Leaving the field marks it as touched without changing its value, which is enough to keep
  // crown's 90 minutes out.
  await act(async () => form.blur('duration_minutes'));
  await change({ treatment_id: 'crown' });
  await settled();
  expect(duration()).toEqual([1, 0]);
  // The form shows 60 minutes, but nobody changed the duration, so the stored 45 is not
  // overwritten.
  expect(await remembered('filling')).toEqual([45]);
});

it('does not replace a duration that was typed on a phone, where another press leaves the focus in the field', async () => {
  await open();
  // No blur follows, so the touched state can't tell that somebody typed; the value itself has to
  // count as entered.
  await typeMinutes(20);
  await change({ treatment_id: 'crown' });
  await settled();
  expect(duration()).toEqual([0, 20]);
});

// A duration that was filled in automatically doesn't count as entered: 0:45 gives way to 1:30.
it('offers the duration of the next treatment in place of one that it has filled in', async () => {
  await open();
  await change({ treatment_id: 'filling' });
  await waitFor(() => expect(duration()).toEqual([0, 45]));
  await change({ treatment_id: 'crown' });
  await waitFor(() => expect(duration()).toEqual([1, 30]));
});

it('does not replace a duration that was drawn in the calendar', async () => {
  // The second argument says that the duration was chosen before opening, so the two hours stay
  // although no field was touched.
  await open({ duration_hours: 2 }, true);
  await change({ treatment_id: 'crown' });
  await settled();
  expect(duration()).toEqual([2, 0]);
});

it('ignores the duration of a treatment that was replaced while it was read', async () => {
  await open();
  // The treatment changes again before the first read can answer. As cleaning has no stored
  // duration, 1:30 could only come from the outdated answer for crown.
  await act(async () => {
    form.change('treatment_id', 'crown');
    form.change('treatment_id', 'cleaning');
  });
  await settled();
  expect(duration()).toEqual([1, 0]);
});

it('remembers the duration that was entered last, but never zero', async () => {
  await open({ treatment_id: 'filling' });
  await typeMinutes(120);
  await waitFor(async () => expect(await remembered('filling')).toEqual([120]));
  await typeMinutes(60);
  await waitFor(async () => expect(await remembered('filling')).toEqual([60]));
  // Clearing the fields passes through zero, which must leave the 60 minutes in place.
  await typeMinutes(0);
  await settled();
  expect(await remembered('filling')).toEqual([60]);
});

it('keeps one row for a service, however fast one types', async () => {
  await open({ treatment_id: 'cleaning' });
  // The form passes through 63, 3 and 30 minutes without a pause. The writes wait for each other
  // and read the duration when their turn comes, so the later ones find 30 already stored and add
  // no second row.
  await act(async () => {
    form.change('duration_minutes', 3);
    form.change('duration_hours', 0);
    form.change('duration_minutes', 30);
  });
  await settled();
  expect(await remembered('cleaning')).toEqual([30]);
});

it('updates the older of two rows that two devices have created', async () => {
  // Created a month after the row that beforeEach stores for filling. Typing 30 therefore has to
  // change the 45 and leave this 20 alone.
  await remember('younger', 'filling', 20, '2026-02-01');
  await open({ treatment_id: 'filling' });
  await typeMinutes(30);
  await waitFor(async () => expect(await remembered('filling')).toEqual([30, 20]));
});

// Each row lists the refused actions and then the durations expected for filling and cleaning. A
// row for filling exists, so storing its duration takes the right to edit; cleaning has none, so
// it takes the right to add.
it.each([
  ['adds and edits', [], [30], [20]],
  ['only edits', ['add'], [30], []],
  ['only adds', ['edit'], [45], [20]],
  ['does neither', ['add', 'edit'], [45], []],
])('stores only what is allowed to a member who %s', async (_case, refused, filling, cleaning) => {
  for (const action of refused) clinic.refused.add(`treatment_types.${action}`);
  await open({ treatment_id: 'filling' });
  await typeMinutes(30);
  // The write for filling must finish before the treatment changes, since a pending one is dropped
  // once another treatment is in the form.
  await settled();
  await change({ treatment_id: 'cleaning' });
  await typeMinutes(20);
  await settled();
  expect([await remembered('filling'), await remembered('cleaning')]).toEqual([filling, cleaning]);
});
