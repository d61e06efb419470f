/*
 * Makes up the clinic's treatments and their appointments. `addTreatments` goes through the days
 * and, within each, the doctors: it takes a patient from the waiting room, books a first slot in
 * the doctor's diary, and writes either a phone booking or a treatment with all its visits. The
 * diary and the patients are changed along the way and steer later choices, so the order of the
 * loops matters. The returned treatments start with empty `paid` and `spent` lists, to be filled
 * afterwards.
 */
import { addAppointment } from './appointments.ts';
import { LAST_DAY } from './calendar.ts';
import type { Catalogue, OfferedService } from './catalogue.ts';
import { TREATMENT_NOTES } from './content/services.ts';
import type { Diary, Slot } from './diary.ts';
import type { Currency, Draft, Drafting } from './draft.ts';
import { type LabWork, makeLabWork } from './labWork.ts';
import type { Patient } from './patients.ts';
import { pickTeeth } from './teeth.ts';
import { bookingTime, planVisits } from './visits.ts';
import { makeWaitingRoom } from './waitingRoom.ts';

export type Doctor = {
  memberId: string;
  chairOn: (day: number) => string;
  diary: Diary;
  /** Of what patients pay, and of what the treatment costs the clinic. */
  share: number;
  /**
   * Days between payouts; up to a `MONTH` counts as monthly.
   */
  paidEveryDays: number;
};

/** Money in the treatment's currency. */
export type Sum = { at: string; amount: number };

/**
 * The same object is held by the patient and by the returned list, so a change such as a new
 * `spent` entry or a lab payment is seen through both.
 */
export type Treatment = {
  id: string;
  patient: Patient;
  doctor: Doctor;
  service: OfferedService;
  /** Teeth, where it's priced by the tooth. */
  units: number;
  amount: number;
  currency: Currency;
  /** What the patient was asked for; more than `amount` where the price was lowered later. */
  quoted: number;
  /** When each visit that has taken place ended. */
  visits: readonly string[];
  nextVisitAt?: string;
  isDone: boolean;
  lab?: LabWork;
  paid: Sum[];
  spent: Sum[];
};

/**
 * Uses the currency and rate of the day the treatment starts, or of now if it lies ahead, since
 * there is no later rate to go by. About seven in ten are in the country's own currency.
 */
const makeUpPrice = ({ random, calendar, country, price }: Draft, dollars: number, startsAt: string) => {
  const at = startsAt < calendar.now ? startsAt : calendar.now;
  const currency: Currency = random.chance(0.7) ? country.currency : country.cashOn(at);
  return { currency, amount: price(dollars, currency, at) };
};

type Beginning = { patient: Patient; doctor: Doctor; service: OfferedService; first: Slot };

const addTreatment = (draft: Draft, { treatmentLabels }: Catalogue, beginning: Beginning): Treatment => {
  const { add, random, calendar } = draft;
  const { patient, doctor, service, first } = beginning;
  const { place, perTooth, price, minutes, stepIds } = service;

  // Visits are planned before the row is written, because its start, end and creation times are
  // all read from the plan.
  const planned = planVisits(draft, service, { patient, diary: doctor.diary, first });
  const kept = planned.filter(({ isMissed }) => !isMissed).map(({ slot }) => slot);
  const visits = kept
    .map(({ day, minute }) => calendar.at(day, minute + minutes))
    .filter((endsAt) => endsAt <= calendar.now);
  // Counts only visits that were kept and have ended. A plan cut short by a full diary therefore
  // never counts as done.
  const isDone = visits.length === (service.visits ?? 1);
  // Slots are in order of time, so the ended visits are the first ones in `kept`: with two of
  // three ended, this is `kept[2]`. It is undefined if nothing more is planned.
  const next = kept[visits.length];

  // Services priced by the tooth mostly get one tooth. The others ask for two or three if they
  // have a place, but are still charged as one unit.
  const toothCount = perTooth && random.chance(0.8) ? 1 : random.whole(2, 3);
  const toothIds = place ? pickTeeth(draft, place, toothCount, patient) : [];
  // Taken from the teeth found, not from `toothCount`, because `pickTeeth` can return fewer.
  const units = perTooth ? toothIds.length : 1;
  const startsAt = calendar.at(first.day, first.minute);
  const hasBegun = startsAt <= calendar.now;
  // A treatment that lies ahead has existed since its first visit was booked.
  const created_at = hasBegun ? startsAt : (planned[0]?.bookedAt ?? calendar.now);
  // Three teeth at 40 dollars are priced as 120 dollars before the currency is applied.
  const agreed = makeUpPrice(draft, price * units, startsAt);

  const id = add('treatments', {
    ...agreed,
    patient_profile_id: patient.id,
    treatment_type_id: service.typeId,
    notes: random.chance(0.1) ? random.pick(TREATMENT_NOTES) : null,
    starts_at: hasBegun ? startsAt : null,
    ends_at: isDone ? visits.at(-1) : null,
    assigned_organization_member_id: doctor.memberId,
    assigned_organization_member_profit_share: doctor.share,
    assigned_organization_member_expense_share: doctor.share,
    created_at,
    updated_at: visits.at(-1) ?? created_at,
  });
  for (const tooth_id of toothIds) add('treatment_tooth_associations', { treatment_id: id, tooth_id, created_at });
  if (random.chance(0.08)) {
    const treatment_label_id = random.pick(treatmentLabels);
    add('treatment_label_associations', { treatment_id: id, treatment_label_id, created_at });
  }
  if (visits[0] && random.chance(0.25)) {
    const note = { treatment_id: id, body: random.pick(TREATMENT_NOTES), created_by_member_id: doctor.memberId };
    add('treatment_notes', { ...note, created_at: visits[0] });
  }
  // Moves on only after a kept visit, so a missed one and its replacement share a step: if the
  // second of three visits is missed, the steps are 0, 1, 1, 2.
  let step = 0;
  for (const visit of planned) {
    addAppointment(draft, { ...visit, patient, doctor, treatmentId: id, stepId: stepIds[step], minutes });
    if (!visit.isMissed) step += 1;
  }

  // `amount` is already the lowered price. The quote is set a fifth above it, so 50 was quoted as
  // 60.
  const wasLowered = isDone && random.chance(0.02);
  return {
    ...agreed,
    id,
    patient,
    doctor,
    service,
    units,
    quoted: wasLowered ? Math.ceil(agreed.amount * 1.2) : agreed.amount,
    visits,
    isDone,
    paid: [],
    spent: [],
    ...(next && { nextVisitAt: calendar.at(next.day, next.minute) }),
  };
};

/** An appointment that was booked by phone, without a treatment yet. */
const addCall = (draft: Draft, { patient, doctor, service, first }: Beginning): void => {
  const notes = draft.random.pick(['ألم في الضرس السفلي', 'يريد رأيًا ثانيًا', 'حجز هاتفي']);
  // Day 0 puts the call one to nine days before today, although the appointment is still to come.
  const bookedAt = bookingTime(draft, patient, 0);
  const call = { patient, slot: first, minutes: service.minutes, bookedAt, notes };
  addAppointment(draft, draft.random.chance(0.7) ? { ...call, doctor } : call);
};

/** Day by day, each doctor's visits with the treatments that they belong to. */
export function* addTreatments(
  draft: Draft,
  catalogue: Catalogue,
  patients: readonly Patient[],
  doctors: readonly Doctor[],
  regularEvery?: number,
): Drafting<Treatment[]> {
  const { random, firstDay } = draft;
  const treatments: Treatment[] = [];
  const nextPatient = makeWaitingRoom(draft, patients, regularEvery);
  const sendToLab = makeLabWork(draft);
  // A service with weight 3 is in the list three times, so an even pick from it follows the
  // weights.
  const asOften = catalogue.services.flatMap((service) => Array<OfferedService>(service.weight).fill(service));
  const forAdults = asOften.filter(({ place }) => place !== 'milk');
  // Children get services for milk teeth or for no particular teeth, and none marked for adults
  // only.
  const forChildren = asOften.filter(({ place, adultsOnly }) => !adultsOnly && (!place || place === 'milk'));

  for (let day = firstDay; day <= LAST_DAY; day++) {
    for (const doctor of doctors) {
      for (let patient = nextPatient(day); patient; patient = nextPatient(day)) {
        const service = random.pick(patient.isChild ? forChildren : forAdults);
        const first = doctor.diary.bookOn(day, service.minutes);
        // The doctor has no room left for this service, so the next doctor's turn comes. Nothing
        // was written for the patient yet, who can be offered again.
        if (!first) break;
        const beginning = { patient, doctor, service, first };
        if (day > 0 && random.chance(0.2)) addCall(draft, beginning);
        else {
          const treatment = addTreatment(draft, catalogue, beginning);
          // Lab work is made from the finished treatment, so it can only be attached afterwards.
          const lab = sendToLab(treatment);
          if (lab) treatment.lab = lab;
          patient.treatments.push(treatment);
          treatments.push(treatment);
        }
        yield;
      }
    }
  }
  return treatments;
}
