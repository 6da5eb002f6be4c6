/*
 * Builds the smaller dialog parts by pairing reka-ui components with a slot name and the shared
 * surface classes; behaviour and accessibility links stay with reka-ui.
 */
import {
  DialogClose as CloseControl,
  DialogDescription as Description,
  DialogOverlay as Overlay,
  DialogTitle as Title,
  Primitive,
} from 'reka-ui'

import { styled } from '../styled'
import { FOOTER, HEADER, OVERLAY, TITLE } from './surfaces'

export const DialogOverlay = styled(Overlay, 'dialog-overlay', OVERLAY)
/**
 * A plain element, since reka-ui has no header or footer part.
 */
export const DialogHeader = styled(Primitive, 'dialog-header', HEADER)
export const DialogFooter = styled(Primitive, 'dialog-footer', FOOTER)
// The padding keeps a long title clear of the close button.
export const DialogTitle = styled(Title, 'dialog-title', `pr-9 ${TITLE}`)
export const DialogDescription = styled(Description, 'dialog-description', 'text-sm text-ink-soft')
export const DialogClose = styled(CloseControl, 'dialog-close')
