export { isolateLtr } from '@quorvelane/domain/arabic';
export * from './messages.ts';
export * from './templates.ts';
export * from './times.ts';
export * from './writeReminder.ts';
