import { acceptTap } from '../../common/tap';
import { ModelType } from '../../data/codes';
import type { DrawModel } from '../../data/draw-model';
import { featureAreaOf } from '../../data/feature-area';
import { useTexts } from '../../l10n/texts';
import { PageArgs, resultSourceArg } from '../../navigation/page-args';
import { intoColumns } from '../../ui/columns';
import { NearBox } from '../../ui/NearBox';
import { openModelItem } from '../open';
import { featureAreaLabel, TemplateCoverCard } from '../templates';
import { makeWish } from '../wishes';
import styles from './Results.module.css';
import type { Found } from './search-service';

interface ResultsProps {
  found: Found & { query: string };
  onUse: (template: DrawModel) => void;
}

/** The templates that were found, or what else there is. */
export function Results({ found: { templates, nothingFound, query }, onUse }: ResultsProps) {
  const texts = useTexts();
  const grid = <Grid templates={templates} onUse={onUse} />;
  if (!nothingFound) {
    return (
      <div className={styles.body}>
        {grid}
        {templates.length > 0 && <hr />}
        <p>{texts.cantFindWhatYouLike}</p>
        <WishBox />
      </div>
    );
  }
  return (
    <div className={styles.body}>
      <p>{texts.noResultFor(query)}</p>
      <WishBox />
      <hr />
      {templates.length > 0 && <h2>{texts.recommendedForYou}</h2>}
      {grid}
    </div>
  );
}

function WishBox() {
  const texts = useTexts();
  return (
    <button className={styles.wish} onClick={() => acceptTap() && void makeWish('search')}>
      <img src="/assets/images/ic_sr_love.png" width={13} height={13} alt="" />
      {texts.tellWish}
    </button>
  );
}

const isPack = ({ modelType }: DrawModel) => modelType === ModelType.aiPhotoGroup;
const ratioOf = (template: DrawModel) => (isPack(template) ? 2 / 3 : template.ratio);

function Grid({ templates, onUse }: { templates: readonly DrawModel[]; onUse: (template: DrawModel) => void }) {
  function open(template: DrawModel): void {
    if (!acceptTap()) return;
    onUse(template);
    openModelItem(template, { args: new PageArgs().set(resultSourceArg, 'search') });
  }
  const [left, right] = intoColumns(templates, 2, ratioOf);
  const card = (template: DrawModel) => <Card key={template.id} template={template} open={() => open(template)} />;
  return (
    <div className={styles.grid}>
      <div>{left?.map(card)}</div>
      <div>{right?.map(card)}</div>
    </div>
  );
}

function Card({ template, open }: { template: DrawModel; open: () => void }) {
  const texts = useTexts();
  return (
    <button className={styles.card} style={{ aspectRatio: ratioOf(template) }} onClick={open}>
      <NearBox className={styles.cover}>
        <TemplateCoverCard template={template} special="search" hasLogo={false} />
      </NearBox>
      {isPack(template) && <em>{texts.photoCount(10)}</em>}
      <span>
        <strong>{template.name}</strong>
        <small>{featureAreaLabel(featureAreaOf(template), texts)}</small>
      </span>
    </button>
  );
}
