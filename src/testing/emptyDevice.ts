import { deleteDB } from 'idb'

import { endsWithin } from '@/core/timeout'

/** Test files share the browser's databases, in which a later one must not find an earlier one's files. */
const emptying = ['palvano-outbox', 'palvano-upload-contexts'].map((name) => deleteDB(name))
await endsWithin(Promise.all(emptying), 2000)
