/*
 * Shows the block of prompt options with the choices held by `useClipOptions`, and writes what
 * `onGenerate` last sent into the heading, as text made by `describeValue`.
 */
import { useState } from 'react';
import { describeValue } from '../../src/common/describe';
import { PromptOptionsBlock, useClipOptions } from '../../src/features/video/create/PromptOptionsBlock';
import { State } from '../State';

export default function ClipOptions() {
  const [sent, setSent] = useState('nothing');
  const choices = useClipOptions();
  return (
    <State name={`PromptOptionsBlock; sent: ${sent}`}>
      <div style={{ height: 420 }}>
        <PromptOptionsBlock choices={choices} isReady onGenerate={(options) => setSent(describeValue(options))} />
      </div>
    </State>
  );
}
