import type { Permission } from './registry.ts';

/** One permission, or several of which any one or all are needed. */
export type PermissionPredicate = Permission | { kind: 'any_of' | 'all_of'; inputs: readonly Permission[] };

export const anyOf = (inputs: readonly Permission[]) => ({ kind: 'any_of' as const, inputs });
export const allOf = (inputs: readonly Permission[]) => ({ kind: 'all_of' as const, inputs });

export const evaluatePredicate = (
  predicate: PermissionPredicate,
  test: (permission: Permission) => boolean,
): boolean => {
  if (!('kind' in predicate)) return test(predicate);
  return predicate.kind === 'any_of'
    ? predicate.inputs.some((input) => test(input))
    : predicate.inputs.every((input) => test(input));
};

/** A cache of results for predicates that are constants. */
export class WeakPredicateCache {
  readonly #results = new WeakMap<PermissionPredicate, boolean>();

  get(predicate: PermissionPredicate): boolean | undefined {
    return this.#results.get(predicate);
  }

  set(predicate: PermissionPredicate, result: boolean): void {
    this.#results.set(predicate, result);
  }
}
