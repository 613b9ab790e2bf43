import { RilvaWall } from '@/core/diagnostics/rilva-wall';
import { openAppSettings } from '@/platform/app-settings';
import { Button, colors, Text } from '@/ui';

type CameraAccessProps = {
  permission: { canAskAgain: boolean };
  onRequest: () => void;
  /** What the camera is wanted for, as reports name it. */
  purpose: string;
  /** What does without a camera, as a sentence. */
  instead: string;
  small?: boolean;
  /** On a scanner's own dark panel. */
  onDark?: boolean;
};

/** The way to a camera that may not be used yet. Where no way leads to one, it says what to do instead. */
export function CameraAccess({
  permission,
  onRequest,
  purpose,
  instead,
  small = false,
  onDark = false,
}: CameraAccessProps) {
  const look = {
    small,
    variant: onDark ? 'accent' : 'primary',
    style: { alignSelf: small ? 'auto' : 'stretch' },
  } as const;
  if (permission.canAskAgain) {
    return <Button {...look} title="Allow camera" icon="camera-outline" onPress={onRequest} />;
  }
  return (
    <>
      <RilvaWall message={`Camera access is off: ${purpose}. Open Settings`} />
      {openAppSettings ? (
        <Button {...look} title="Open Settings" onPress={openAppSettings} />
      ) : (
        <Text
          variant="caption"
          color={onDark ? colors.onInk : colors.text}
          aria-live="polite"
          style={{ textAlign: 'center' }}
        >
          The camera isn’t available. {instead}
        </Text>
      )}
    </>
  );
}
