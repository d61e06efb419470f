/*
 * Fills a draft with treatments and their appointments, from a first day in the past to six weeks
 * ahead. For each doctor, `addVisits` goes through the days in order and either continues a
 * treatment that is due or begins one, which may bring teeth, labels, notes and lab work with it.
 * `addAppointment` writes the visit, then the loop counts it off and sets when the next is due.
 * The `Treatment` objects change along the way, so `finishTreatments` comes last and copies their
 * start and end into the rows.
 */
import { type Constants, Constants as constants } from '@quorvelane/domain/enums';
import { FRIDAY } from './calendar.ts';
import type { Catalogue } from './catalogue.ts';
import { TREATMENT_NOTES } from './content/catalogue.ts';
import type { Draft } from './draft.ts';
import type { Patient } from './patients.ts';

export type Doctor = { memberId: string; profitShare: number; expenseShare: number };

export type Treatment = {
  id: string;
  patientId: string;
  doctor: Doctor;
  amount: number;
  currency: 'USD' | 'SYP_adjusted2026';
  /** The day of its first visit, counted from today. */
  startDay: number;
  /** The day of its last visit; still open without one. */
  endDay: number | null;
  /**
   * The amount is in dollars, whatever the currency of the treatment.
   */
  lab?: { itemId: string; amount: number; isDone: boolean };
};

type ToothId = (typeof Constants)['public']['Enums']['ToothId'][number];
/**
 * A treatment with visits still to come. `nextDay` is the earliest day for the next one, not a
 * booking.
 */
type Open = { treatment: Treatment; visitsLeft: number; minutes: number; nextDay: number; stepIds: string[] };

const OPENS_AT = 10 * 60;
const CLOSES_AT = 18 * 60;
const DAYS_AHEAD = 42;
const SYP_PER_DOLLAR = 118;

/** The days before today that are looked back on; the visits of a year ago count less than those of now. */
const visitsWanted = ({ random }: Draft, day: number) => {
  if (day === 0) return 9;
  if (day === 1) return 2;
  // Has to come before the test for `day > 1`, which would match these days too.
  if (day > 14) return random.whole(0, 2);
  if (day > 1) return random.whole(2, 5);
  return day > -120 ? random.whole(1, 3) : random.whole(0, 1);
};

type Options = { firstDay?: number; visitsOn?: (draft: Draft, day: number) => number };

/**
 * Day by day, the visits of each doctor with the treatments that they belong to. What is not finished goes on
 * some days later.
 */
export const addVisits = (
  draft: Draft,
  catalogue: Catalogue,
  patients: readonly Patient[],
  doctors: readonly Doctor[],
  { firstDay = draft.firstDay, visitsOn = visitsWanted }: Options = {},
): Treatment[] => {
  const { add, random, calendar } = draft;
  const treatments: Treatment[] = [];
  // A service with weight 3 stands in the list three times, so a plain pick respects the weights.
  const weighted = catalogue.services.flatMap((service) => Array<typeof service>(service.weight).fill(service));
  // Relies on the order of the enum: the first 32 values are the permanent teeth, the rest the
  // primary ones.
  const permanent = constants.public.Enums.ToothId.slice(0, 32);
  const primary = constants.public.Enums.ToothId.slice(32);

  const begin = (day: number, doctor: Doctor): Open => {
    // Patients come from the time when they were first there.
    const known = Math.max(4, Math.ceil((patients.length * (day - draft.firstDay + 1)) / (1 - draft.firstDay)));
    // Patients are drawn from the latest of those known: 90, or half of all if that is more. With
    // 400 patients, today's come from the last 200.
    const recent = Math.max(90, patients.length / 2);
    const patient = patients[
      random.whole(Math.max(0, known - recent), Math.min(known, patients.length) - 1)
    ] as Patient;
    // Comparing booleans with `<=` reads as "implies": a service for primary teeth requires a
    // child, while a child may get any other service too.
    const choices = weighted.filter(
      ({ restrictions }) => Boolean(restrictions?.includes('primary_dentition')) <= patient.isChild,
    );
    const service = random.pick(choices);
    const teeth: ToothId[] = service.perTooth
      ? random.some(patient.isChild ? primary : permanent, random.chance(0.8) ? 1 : random.whole(2, 3))
      : [];
    const price = service.price * Math.max(1, teeth.length);
    const currency = random.chance(0.75) ? 'USD' : 'SYP_adjusted2026';
    // Rounded to the nearest 500 pounds: a price of 30 gives 3540, which becomes 3500.
    const amount = currency === 'USD' ? price : Math.round((price * SYP_PER_DOLLAR) / 500) * 500;
    const created_at = calendar.at(day, OPENS_AT);
    const id = add('treatments', {
      patient_profile_id: patient.id,
      treatment_type_id: service.typeId,
      amount,
      currency,
      assigned_organization_member_id: doctor.memberId,
      assigned_organization_member_profit_share: doctor.profitShare,
      assigned_organization_member_expense_share: doctor.expenseShare,
      created_at,
    });
    for (const tooth_id of teeth) add('treatment_tooth_associations', { treatment_id: id, tooth_id, created_at });
    if (random.chance(0.08)) {
      const treatment_label_id = random.pick(catalogue.treatmentLabels);
      add('treatment_label_associations', { treatment_id: id, treatment_label_id, created_at });
    }
    if (random.chance(0.2)) {
      const body = random.pick(TREATMENT_NOTES);
      add('treatment_notes', { treatment_id: id, body, created_by_member_id: doctor.memberId, created_at });
    }
    const treatment: Treatment = { id, patientId: patient.id, doctor, amount, currency, startDay: day, endDay: null };
    treatments.push(treatment);
    if (service.lab) treatment.lab = addLabWork(draft, service, treatment, Math.max(1, teeth.length));
    const { visits, minutes, stepIds } = service;
    return { treatment, visitsLeft: visits, minutes, nextDay: day, stepIds };
  };

  for (const [chair, doctor] of doctors.entries()) {
    // Kept per doctor, so a treatment stays with the doctor, and in the chair, where it began.
    const open: Open[] = [];
    for (let day = firstDay; day <= DAYS_AHEAD; day++) {
      if (calendar.weekday(day) === FRIDAY) continue;
      let minute = OPENS_AT;
      // The number of visits is drawn once per day; the loop may end sooner when the day is full.
      for (let count = visitsOn(draft, day); count > 0; count--) {
        const due = open.findIndex(({ nextDay }) => nextDay <= day);
        // Even when a treatment is due, one visit in five begins a new one. Taking it out of the
        // list keeps it from being found twice on the same day.
        const current = due >= 0 && random.chance(0.8) ? (open.splice(due, 1)[0] as Open) : begin(day, doctor);
        if (minute + current.minutes > CLOSES_AT) {
          // Put back with its `nextDay` unchanged, so it is due again on the next working day.
          // Without this its remaining visits would be lost.
          open.push(current);
          break;
        }
        // Needs a chair for each doctor, since the cast hides a missing one.
        addAppointment(draft, current, { day, minute, chairId: catalogue.chairs[chair] as string });
        minute += current.minutes + random.pick([0, 0, 15, 30]);
        // Counted off after the appointment is written, because the step is chosen by the visits
        // left before it.
        current.visitsLeft -= 1;
        current.nextDay = day + random.whole(4, 12);
        // When the last visit lies in the future, `endDay` stays null and the treatment counts as
        // open.
        if (current.visitsLeft > 0) open.push(current);
        else if (day <= 0) current.treatment.endDay = day;
      }
    }
  }
  finishTreatments(draft, treatments);
  return treatments;
};

const addAppointment = (
  { add, random, calendar }: Draft,
  { treatment, minutes, stepIds, visitsLeft }: Open,
  { day, minute, chairId }: { day: number; minute: number; chairId: string },
) => {
  const isPast = day < 0;
  // Of eight equal chances, six are completed visits, one a no-show and one a cancellation. The
  // caller counts off the visit in each case.
  const status = isPast
    ? random.pick([
        'completed',
        'completed',
        'completed',
        'completed',
        'completed',
        'completed',
        'no_show',
        'cancelled',
      ])
    : day === 0
      ? random.pick(['scheduled', 'checked_in', 'scheduled'])
      : 'scheduled';
  // Booked one to nine days ahead, but not later than today: a visit on day 30 would give day 21
  // at the earliest and becomes 0.
  const created_at = calendar.at(Math.min(day - random.whole(1, 9), 0), 11 * 60);
  const changed_at = isPast ? calendar.at(day, minute) : created_at;
  // Steps are counted from the end: with three steps, three visits left means the first and one
  // left the last. With more visits than steps, the surplus visits come first and have no step.
  const id = add('patient_appointments', {
    patient_profile_id: treatment.patientId,
    treatment_id: treatment.id,
    treatment_type_step_id: stepIds.at(-visitsLeft) ?? null,
    starts_at: calendar.at(day, minute),
    ends_at: calendar.at(day, minute + minutes),
    status,
    canceled_at: status === 'cancelled' ? changed_at : null,
    assigned_organization_member_id: treatment.doctor.memberId,
    assigned_chair_id: chairId,
    created_at,
    updated_at: changed_at,
  });
  // A visit that is still scheduled has not changed its status, so it gets no event.
  if (status !== 'scheduled') {
    add('patient_appointment_status_events', {
      patient_appointment_id: id,
      from_status: 'scheduled',
      to_status: status,
      reason: status === 'cancelled' ? 'اعتذر المريض' : null,
      changed_by_member_id: treatment.doctor.memberId,
      created_at: changed_at,
    });
  }
};

const addLabWork = (
  { add, random, calendar }: Draft,
  service: Catalogue['services'][number],
  treatment: Treatment,
  units: number,
) => {
  const { lab, labId, labServiceId } = service;
  const amount = (lab?.price ?? 0) * units;
  const age = -treatment.startDay;
  // Older work is further along: 25 days means completed, 15 at the lab, 5 on its way there.
  // Treatments that start in the future have a negative age and fall into the last group.
  const status =
    age > 20
      ? 'completed'
      : age > 10
        ? random.pick(['under_work_by_lab', 'received_by_lab'])
        : random.pick(['to_be_sent_to_lab', 'sent_to_lab']);
  // Gives a date if the status is at or past the stage, by its position in the list. For
  // `received_by_lab`, at position 2, the dates of sending and receiving are set and that of
  // completion stays null.
  const reached = (stage: number, days: number) =>
    ['to_be_sent_to_lab', 'sent_to_lab', 'received_by_lab', 'under_work_by_lab', 'completed'].indexOf(status) >= stage
      ? calendar.at(treatment.startDay + days, 16 * 60)
      : null;
  const itemId = add('lab_work_items', {
    lab_id: labId,
    lab_service_id: labServiceId,
    treatment_id: treatment.id,
    name: lab?.service,
    status,
    amount,
    currency: 'USD',
    sent_to_lab_at: reached(1, 1),
    received_by_lab_at: reached(2, 3),
    completed_at: reached(4, 12),
    created_at: calendar.at(treatment.startDay, 12 * 60),
  });
  return { itemId, amount, isDone: status === 'completed' };
};

/** Start and end of a treatment are known only when its visits are. */
const finishTreatments = ({ rows, calendar }: Draft, treatments: readonly Treatment[]) => {
  const byId = new Map(treatments.map((treatment) => [treatment.id, treatment]));
  // The draft holds rows of many tables, and perhaps treatments from elsewhere; those without a
  // match in the map are passed over.
  for (const { table, id, row } of rows) {
    const treatment = table === 'treatments' ? byId.get(id) : undefined;
    if (!treatment || !row) continue;
    // Changes the row inside the draft itself, so nothing has to be added again.
    Object.assign(row, {
      starts_at: calendar.at(treatment.startDay, OPENS_AT),
      ends_at: treatment.endDay === null ? null : calendar.at(treatment.endDay, CLOSES_AT),
    });
  }
};
