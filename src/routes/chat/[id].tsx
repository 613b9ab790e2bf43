import { useLocalSearchParams } from 'expo-router';
import { recordId } from '@/core/backend/record-id';
import { ChatThread } from '@/feedback/chat/chat-thread';
import { isChatKind } from '@/feedback/chat/chat-words';

export default function ChatRoute() {
  const { id, kind } = useLocalSearchParams<{ id: string; kind?: string }>();
  return <ChatThread threadId={recordId(id)} newKind={isChatKind(kind) ? kind : 'help'} />;
}
