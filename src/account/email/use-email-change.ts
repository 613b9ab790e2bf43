import { useRef, useState } from 'react';
import type { TextInput } from 'react-native';
import { isNetworkError } from '@/core/problems';
import { useLeave } from '@/shell/navigation/leave';
import { showToast } from '@/ui/toasts';
import {
  CODE_LENGTH,
  changeEmailErrorMessage,
  codeDigits,
  looksLikeEmail,
  normaliseEmail,
  UNCHECKED_CODE,
  verifyCodeErrorMessage,
} from './email-code';
import { fetchOwnEmail, renewOwnAccount, requestEmailChange, verifyEmailCode } from './email-data';

/** The codes go to the new address first, then perhaps to the present one. */
type Step = 'address' | 'new-code' | 'current-code';

export function useEmailChange(accountEmail: string) {
  // The account's address changes while the last code is being checked; the screen goes on with the one it opened with.
  const [currentAddress] = useState(() => normaliseEmail(accountEmail));
  const leave = useLeave('/security');
  const [step, setStep] = useState<Step>('address');
  const [typed, setTyped] = useState(accountEmail);
  const [code, setCode] = useState('');
  const [error, setError] = useState<string | null>(null);
  const [working, setWorking] = useState(false);
  /** The code in the field was taken, but what came of it is not known yet. */
  const taken = useRef(false);
  /** A code whose check gave no answer: refused afterwards, it had been taken. */
  const unanswered = useRef<string | null>(null);
  const field = useRef<TextInput>(null);
  const newAddress = normaliseEmail(typed);

  /** Says what is wrong below the field, and leads back into it. */
  function refuse(problem: string): void {
    setError(problem);
    requestAnimationFrame(() => field.current?.focus());
  }

  function show(next: Step): void {
    taken.current = false;
    setStep(next);
    setCode('');
    setError(null);
  }

  async function sendCodes(): Promise<void> {
    if (working) return;
    if (!looksLikeEmail(newAddress)) {
      refuse('Enter a complete email address.');
      return;
    }
    setWorking(true);
    try {
      await requestEmailChange(newAddress);
      show('new-code');
    } catch (failure) {
      refuse(changeEmailErrorMessage(failure));
    }
    setWorking(false);
  }

  async function checkCode(): Promise<void> {
    if (working || code.length < CODE_LENGTH) return;
    setWorking(true);
    if (await takeCode()) await followOutcome();
    setWorking(false);
  }

  async function takeCode(): Promise<boolean> {
    if (taken.current) return true;
    try {
      await verifyEmailCode(step === 'new-code' ? newAddress : currentAddress, code);
      taken.current = true;
      return true;
    } catch (failure) {
      const lost = isNetworkError(failure);
      if (!lost && unanswered.current === code) return true;
      if (lost) unanswered.current = code;
      setCode('');
      refuse(verifyCodeErrorMessage(failure));
      return false;
    }
  }

  async function followOutcome(): Promise<void> {
    try {
      if (normaliseEmail(await fetchOwnEmail()) !== newAddress) {
        show(step === 'new-code' ? 'current-code' : 'new-code');
        return;
      }
    } catch {
      refuse(UNCHECKED_CODE);
      return;
    }
    // The lost answer would have told the phone of the new address.
    if (unanswered.current) await renewOwnAccount();
    showToast('Email updated');
    leave();
  }

  return {
    field,
    step,
    typed,
    newAddress,
    currentAddress,
    code,
    error,
    working,
    canSend: newAddress !== '' && newAddress !== currentAddress,
    canCheck: code.length === CODE_LENGTH,
    type(text: string): void {
      setTyped(text);
      setError(null);
    },
    typeCode(text: string): void {
      taken.current = false;
      setCode(codeDigits(text));
      setError(null);
    },
    sendCodes: () => void sendCodes(),
    checkCode: () => void checkCode(),
    startOver: () => show('address'),
  };
}
