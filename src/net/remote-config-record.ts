import { bool, type Infer, int, optional, record, required, text } from '../common/record';

export const remoteConfigEnvelope = record({
  configCode: optional('config_code', text),
  group: optional('group', text),
  experimentId: optional('experiment_id', text),
  experimentGroup: optional('experiment_group', text),
  config: required(
    'config_object',
    record({
      adSwitch: optional('ad_switch', bool, false),
      /** The template to open after the introduction; "-1" leaves the choice as it is. */
      initialModelId: optional('init_model_id', text, '0'),
      showRatePage: optional('show_rate_page', bool),
      isPushTest: optional('is_push_test', bool, false),
      updateTime: optional('update_time', int),
    }),
  ),
  /** When it was given out; larger is newer. */
  issuedAt: required('get_time', int),
  uniqueId: optional('unique_id', text),
  isAttribution: optional('is_attribution', bool, false),
  isDefault: optional('is_default', bool, false),
});

/** The switches that the backend has set for this user, and the experiment they belong to. */
export type RemoteConfigEnvelope = Infer<typeof remoteConfigEnvelope>;
