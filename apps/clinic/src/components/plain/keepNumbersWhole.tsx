export { keepNumbersInOrder as keepNumbersWhole } from '@quorvelane/domain/arabic';
