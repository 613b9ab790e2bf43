/*
 * Builds the action sheet of a message and the delete that it can call. `useMessageMenu` keeps the
 * held message as its only state: `open` sets it, the sheet shows while it is set, and a chosen
 * action clears it before the handler runs. `useDeleteMessage` returns a function that fits
 * `askDelete`: it deletes, refreshes, and can restore by the same id.
 */
import { type ReactNode, useState } from 'react';
import { deleteComment, restoreComment } from '@/core/comments/comments';
import { showProblem } from '@/shell/alerts';
import { runUndoable } from '@/shell/confirm';
import { colors, Sheet, SheetAction } from '@/ui';
import { afterSheets } from '@/ui/sheets/sheet-tracker';
import { canDeleteMessage, isPendingMessage, type Message, type MessageContext } from './message-model';

type MessageMenu = { open: (message: Message) => void; sheet: ReactNode };

/** What can be done with one message. Without `onPin` nothing is pinned here. */
export function useMessageMenu({
  context,
  onReply,
  askDelete,
  onPin,
  pinnedId,
}: {
  context: MessageContext;
  onReply: (message: Message) => void;
  askDelete: (message: Message) => void;
  /** Null unpins. */
  onPin?: (message: Message | null) => void;
  pinnedId?: string | null;
}): MessageMenu {
  const [held, setHeld] = useState<Message | null>(null);
  const close = () => setHeld(null);
  /** The sheet goes first: what follows may bring one of its own. */
  const choose = (action: (message: Message) => void) => () => {
    if (!held) return;
    close();
    // `held` is the value from the render that made this handler, so the action still gets its
    // message although `close` has just set the state to null.
    afterSheets(() => action(held));
  };
  const isPinned = held !== null && held.id === pinnedId;
  const mayDelete = held !== null && canDeleteMessage(held, context);
  // Takes both a handler from the caller and a viewer who is an admin and hasn't left.
  const mayPin = onPin !== undefined && context.canModerate;

  return {
    open: (message) => {
      // A message on its way has only an id made on the device, so it can't be answered, pinned or
      // deleted yet.
      if (!isPendingMessage(message)) setHeld(message);
    },
    sheet: (
      <Sheet visible={held !== null} onClose={close} label="Message">
        <SheetAction icon="arrow-undo" title="Reply" onPress={choose(onReply)} last={!mayPin && !mayDelete} />
        {mayPin && (
          <SheetAction
            icon="pin"
            tint={colors.tripAccent}
            title={isPinned ? 'Unpin' : 'Pin'}
            onPress={choose((message) => onPin(isPinned ? null : message))}
            last={!mayDelete}
          />
        )}
        {mayDelete && (
          <SheetAction
            icon="trash-outline"
            tint={colors.negative}
            title="Delete"
            onPress={choose(askDelete)}
            last
          />
        )}
      </Sheet>
    ),
  };
}

/** Deletes at once and offers to take it back. */
export function useDeleteMessage(refresh: () => Promise<void>): (message: Message) => void {
  return function askDelete(message) {
    // The backend knows no comment by a `pending-` id.
    if (isPendingMessage(message)) return;
    runUndoable('comment.delete', {
      do: async () => {
        await deleteComment(message.id);
        await refresh();
      },
      undo: async () => {
        await restoreComment(message.id);
        await refresh();
      },
    }).catch((error) =>
      showProblem({
        title: 'Couldn’t delete the comment',
        nothingChanged: 'It’s still there.',
        error,
        ghost: 'chat',
        // Runs the whole function again, so a second failure brings the same offer.
        retry: () => askDelete(message),
      }),
    );
  };
}
