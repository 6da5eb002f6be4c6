import { DialogDescription as Description, DialogTitle as Title, Primitive } from 'reka-ui'

import { TITLE } from '../dialog/surfaces'
import { styled } from '../styled'

export const SheetHeader = styled(Primitive, 'sheet-header', 'flex flex-col gap-1.5 p-4')
// The padding keeps a long title clear of the close button.
export const SheetTitle = styled(Title, 'sheet-title', `pr-9 ${TITLE}`)
export const SheetDescription = styled(Description, 'sheet-description', 'text-sm text-ink-soft')
