/*
 * Puts a document into a category by its MIME type and file name, and into an age bucket by an
 * instant. Missing values are allowed in both.
 */
import { DAY_MS, WEEK_MS } from '@quorvelane/domain/durations';
import { extensionOf } from '#/library/files/documentTypes';

/** What a document is, by its type and name. */
export type MimeCategory = 'image' | 'model' | 'pdf' | 'video' | 'audio' | 'document' | 'other';

const MODEL_TYPES = ['application/sla', 'application/vnd.ms-pki.stl', 'image/x-3ds', 'application/x-3ds'];
const MODEL_EXTENSIONS = ['stl', 'obj', 'ply', 'glb', 'gltf', '3mf', '3ds', 'fbx', 'dae', 'step', 'stp'];
/**
 * `text/` must begin the type, while the other words may stand anywhere in it.
 */
const PAPERS = /^text\/|word|excel|spreadsheet|presentation|officedocument/;

export const mimeCategory = (mimeType: string | null | undefined, name: string | null | undefined): MimeCategory => {
  const type = mimeType ?? '';
  // Tested before the images, because `image/x-3ds` would otherwise pass as one. The extension
  // counts too, since `application/octet-stream` alone says nothing.
  const isModel =
    type.startsWith('model/') || MODEL_TYPES.includes(type) || MODEL_EXTENSIONS.includes(extensionOf(name ?? ''));
  if (isModel) return 'model';
  if (type.startsWith('image/')) return 'image';
  if (type.startsWith('video/')) return 'video';
  if (type.startsWith('audio/')) return 'audio';
  if (type === 'application/pdf') return 'pdf';
  return PAPERS.test(type) ? 'document' : 'other';
};

export type DateBucket = 'today' | 'week' | 'month' | 'older' | 'unknown';

/** "today" means the last 24 hours, not the calendar's day; "week" and "month" are the last 7 and 31 days. */
export const dateBucket = (instant: string | null | undefined, nowMs: number): DateBucket => {
  const ageMs = nowMs - Date.parse(instant ?? '');
  // `NaN` fails each comparison below, so without this check an unreadable date would end up as
  // `older`.
  if (Number.isNaN(ageMs)) return 'unknown';
  if (ageMs < DAY_MS) return 'today';
  if (ageMs < WEEK_MS) return 'week';
  return ageMs < 31 * DAY_MS ? 'month' : 'older';
};
