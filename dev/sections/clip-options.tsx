import { useState } from 'react';
import { describeValue } from '../../src/common/describe';
import { PromptOptionsBlock } from '../../src/features/video/create/PromptOptionsBlock';
import { State } from '../State';

export default function ClipOptions() {
  const [sent, setSent] = useState('nothing');
  return (
    <State name={`PromptOptionsBlock; sent: ${sent}`}>
      <div style={{ height: 420 }}>
        <PromptOptionsBlock isReady onGenerate={(options) => setSent(describeValue(options))} />
      </div>
    </State>
  );
}
