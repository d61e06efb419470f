import type { ReferenceKind } from '../CollectionConfig';
import type { FileRecord } from '../vocabulary';

type Reference = { kind: ReferenceKind };
type ReferenceResolver<R extends Reference> = { resolveFile(reference: R): Promise<FileRecord | null> };

/** Finds the file that a record refers to, by the resolver for that kind of reference. */
export class CompositeReferenceResolver<R extends Reference> {
  constructor(private readonly resolvers: ReadonlyMap<ReferenceKind, ReferenceResolver<R>>) {}

  resolveFile(reference: R): Promise<FileRecord | null> {
    const resolver = this.resolvers.get(reference.kind);
    if (!resolver) throw new Error(`[attachment-core] no reference resolver registered for kind "${reference.kind}"`);
    return resolver.resolveFile(reference);
  }
}
