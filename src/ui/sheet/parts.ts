import {
  DialogDescription as Description,
  DialogOverlay as Overlay,
  DialogTitle as Title,
  Primitive,
} from 'reka-ui'

import { OVERLAY, TITLE } from '../dialog/surfaces'
import { styled } from '../styled'

export const SheetOverlay = styled(Overlay, 'sheet-overlay', OVERLAY)
export const SheetHeader = styled(Primitive, 'sheet-header', 'flex flex-col gap-1.5 p-4')
// The padding keeps a long title clear of the close button.
export const SheetTitle = styled(Title, 'sheet-title', `pr-9 ${TITLE}`)
export const SheetDescription = styled(Description, 'sheet-description', 'text-sm text-ink-soft')
