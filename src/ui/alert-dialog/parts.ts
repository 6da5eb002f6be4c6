/*
 * Builds the parts of the alert dialog from reka-ui's components. The surface classes come from
 * the ordinary dialog, so a change there alters both kinds.
 */
import {
  AlertDialogCancel as Cancel,
  AlertDialogDescription as Description,
  AlertDialogOverlay as Overlay,
  AlertDialogTitle as Title,
  Primitive,
} from 'reka-ui'

import { BUTTON_VARIANTS } from '../button'
import { FOOTER, HEADER, OVERLAY, TITLE } from '../dialog/surfaces'
import { styled } from '../styled'

export const AlertDialogOverlay = styled(Overlay, 'alert-dialog-overlay', OVERLAY)
export const AlertDialogHeader = styled(Primitive, 'alert-dialog-header', HEADER)
export const AlertDialogFooter = styled(Primitive, 'alert-dialog-footer', FOOTER)
export const AlertDialogTitle = styled(Title, 'alert-dialog-title', TITLE)
export const AlertDialogDescription = styled(
  Description,
  'alert-dialog-description',
  'text-sm whitespace-pre-line',
)
/**
 * Looks like a secondary button because it takes the button's own classes; the size isn't given,
 * so the default one applies.
 */
export const AlertDialogCancel = styled(
  Cancel,
  undefined,
  BUTTON_VARIANTS({ variant: 'nb-secondary' }),
)
