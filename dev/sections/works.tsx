/*
 * Shows the create button on a gradient from violet to dark grey, in place of a list.
 */
import { CreateButton } from '../../src/features/works/page/CreateButton';
import { State } from '../State';

export default function Works() {
  return (
    <State name="CreateButton over a list">
      <div style={{ background: 'linear-gradient(90deg, #8d5cdd, #404040)' }}>
        <CreateButton />
      </div>
    </State>
  );
}
