/** The languages of each row below, in their order. */
const languages = ['de', 'es', 'fr', 'ja', 'ko', 'pt', 'th', 'zh', 'zh-Hant'];

/**
 * What people type who look for a template, by what it is in English. Other words for the same stand behind a comma. For
 * Japanese signs that is how they are read, since people see that while they type.
 */
const rows: Record<string, string> = {
  future: 'Zukunft | futuro | avenir, futur | 未来, みらい | 미래 | futuro | อนาคต | 未来 | 未來',
  fortune:
    'Wahrsagerin, Wahrsager | adivina, fortuna | voyante | 占い, うらない | 점, 운세 | vidente, sorte | ดูดวง | 占卜, 算命 | 占卜, 算命',
  luck: 'Glück | suerte | chance | 幸運, こううん | 행운 | sorte | โชคดี | 好运 | 好運',
  sunset:
    'Sonnenuntergang | puesta de sol, atardecer | coucher de soleil | 夕焼け, ゆうやけ, 夕日, ゆうひ | 노을, 석양 | pôr do sol | พระอาทิตย์ตก | 日落, 夕阳 | 日落, 夕陽',
  sun: 'Sonne | sol | soleil | 太陽, たいよう | 태양 | sol | ดวงอาทิตย์ | 太阳 | 太陽',
  warm: 'warm | cálido | chaud | 暖かい, あたたかい | 따뜻한 | quente | อบอุ่น | 温暖 | 溫暖',
  summer: 'Sommer | verano | été | 夏, なつ | 여름 | verão | ฤดูร้อน | 夏天 | 夏天',
  neon: 'Neon | neón | néon | ネオン | 네온 | néon | นีออน | 霓虹 | 霓虹',
  city: 'Stadt | ciudad | ville | 都会, とかい, 街, まち | 도시 | cidade | เมือง | 城市 | 城市',
  night: 'Nacht | noche | nuit | 夜, よる | 밤 | noite | กลางคืน | 夜晚 | 夜晚',
  rain: 'Regen | lluvia | pluie | 雨, あめ | 비 | chuva | ฝน | 下雨 | 下雨',
  cyberpunk:
    'Cyberpunk | ciberpunk | cyberpunk | サイバーパンク | 사이버펑크 | cyberpunk | ไซเบอร์พังก์ | 赛博朋克 | 賽博龐克',
  paper: 'Papier | papel | papier | 紙, かみ | 종이 | papel | กระดาษ | 纸 | 紙',
  craft: 'Basteln | manualidades | bricolage | 工作, こうさく | 공예 | artesanato | งานฝีมือ | 手工 | 手工',
  layers: 'Schichten | capas | couches | 重なり, かさなり | 겹 | camadas | ชั้น | 层次 | 層次',
  collage: 'Collage | collage | collage | コラージュ | 콜라주 | colagem | คอลลาจ | 拼贴 | 拼貼',
  clouds: 'Wolken | nubes | nuages | 雲, くも | 구름 | nuvens | เมฆ | 云 | 雲',
  sky: 'Himmel | cielo | ciel | 空, そら | 하늘 | céu | ท้องฟ้า | 天空 | 天空',
  mountain: 'Berge | montaña | montagne | 山, やま | 산 | montanha | ภูเขา | 山 | 山',
  travel: 'Reise, Urlaub | viaje | voyage | 旅行, りょこう | 여행 | viagem | ท่องเที่ยว | 旅行 | 旅行',
  noir: 'Film noir | cine negro | film noir | ノワール | 누아르 | noir | ฟิล์มนัวร์ | 黑色电影 | 黑色電影',
  'black and white':
    'schwarz-weiß | blanco y negro | noir et blanc | 白黒, しろくろ, モノクロ | 흑백 | preto e branco | ขาวดำ | 黑白 | 黑白',
  detective: 'Detektiv | detective | détective | 探偵, たんてい | 탐정 | detetive | นักสืบ | 侦探 | 偵探',
  movie: 'Kino | cine | cinéma | 映画, えいが | 영화 | cinema | ภาพยนตร์ | 电影 | 電影',
  glass: 'Glas | vidrio | verre | ガラス | 유리 | vidro | กระจก | 玻璃 | 玻璃',
  window: 'Fenster | ventana | fenêtre | 窓, まど | 창문 | janela | หน้าต่าง | 窗户 | 窗戶',
  church: 'Kirche | iglesia | église | 教会, きょうかい | 교회 | igreja | โบสถ์ | 教堂 | 教堂',
  mosaic: 'Mosaik | mosaico | mosaïque | モザイク | 모자이크 | mosaico | โมเสก | 马赛克 | 馬賽克',
  moon: 'Mond | luna | lune | 月, つき | 달 | lua | ดวงจันทร์, พระจันทร์ | 月亮 | 月亮',
  lake: 'See | lago | lac | 湖, みずうみ | 호수 | lago | ทะเลสาบ | 湖 | 湖',
  calm: 'ruhig | calma | calme | 静か, しずか | 고요한 | calmo | สงบ | 宁静 | 寧靜',
  flowers: 'Blumen | flores | fleurs | 花, はな | 꽃 | flores | ดอกไม้ | 花 | 花',
  'cherry blossom':
    'Kirschblüte | flor de cerezo | fleur de cerisier | 桜, さくら | 벚꽃 | flor de cerejeira | ซากุระ | 樱花 | 櫻花',
  spring: 'Frühling | primavera | printemps | 春, はる | 봄 | primavera | ฤดูใบไม้ผลิ | 春天 | 春天',
  pink: 'rosa | rosa | rose | ピンク | 분홍 | rosa | สีชมพู | 粉色 | 粉紅',
  aurora: 'Polarlicht | aurora | aurore boréale | オーロラ | 오로라 | aurora | แสงเหนือ | 极光 | 極光',
  winter: 'Winter | invierno | hiver | 冬, ふゆ | 겨울 | inverno | ฤดูหนาว | 冬天 | 冬天',
  snow: 'Schnee | nieve | neige | 雪, ゆき | 눈 | neve | หิมะ | 雪 | 雪',
  'double exposure':
    'Doppelbelichtung | doble exposición | double exposition | 二重露光, にじゅうろこう | 이중 노출 | dupla exposição | ภาพซ้อน | 双重曝光 | 雙重曝光',
  forest: 'Wald | bosque | forêt | 森, もり | 숲 | floresta | ป่า | 森林 | 森林',
  film: 'Film | película | film | フィルム | 필름 | filme | ฟิล์ม | 胶片 | 底片',
  silhouette: 'Silhouette | silueta | silhouette | シルエット | 실루엣 | silhueta | เงาดำ | 剪影 | 剪影',
  print: 'Druck | grabado | gravure | 版画, はんが | 판화 | gravura | ภาพพิมพ์ | 版画 | 版畫',
  japan: 'Japan | Japón | Japon | 日本, にほん | 일본 | Japão | ญี่ปุ่น | 日本 | 日本',
  wave: 'Welle | ola | vague | 波, なみ | 파도 | onda | คลื่น | 海浪 | 海浪',
  ink: 'Tinte | tinta | encre | 墨, すみ | 먹, 잉크 | tinta | หมึก | 水墨 | 水墨',
  retro: 'Retro | retro | rétro | レトロ | 레트로 | retrô | ย้อนยุค | 复古 | 復古',
  eighties: '80er | años 80 | années 80 | 80年代 | 80년대 | anos 80 | ยุค 80 | 80年代 | 80年代',
  synthwave: 'Synthwave | synthwave | synthwave | シンセウェーブ | 신스웨이브 | synthwave | ซินธ์เวฟ | 合成波 | 合成波',
  painting: 'Gemälde | pintura | peinture | 絵画, かいが | 그림 | pintura | ภาพวาด | 绘画 | 繪畫',
  oil: 'Ölgemälde | óleo | peinture à l’huile | 油絵, あぶらえ | 유화 | óleo | สีน้ำมัน | 油画 | 油畫',
  museum: 'Museum | museo | musée | 美術館, びじゅつかん | 미술관 | museu | พิพิธภัณฑ์ | 博物馆 | 博物館',
  classic: 'klassisch | clásico | classique | 古典, こてん | 고전 | clássico | คลาสสิก | 古典 | 古典',
  pixel: 'Pixel | píxel | pixel | ピクセル, ドット絵, どっとえ | 픽셀 | pixel | พิกเซล | 像素 | 像素',
  game: 'Spiel | videojuego | jeu vidéo | ゲーム | 게임 | jogo | เกม | 游戏 | 遊戲',
  '8 bit': '8 Bit | 8 bits | 8 bits | 8ビット | 8비트 | 8 bits | 8 บิต | 8位 | 8位元',
  space: 'Weltraum | espacio | espace | 宇宙, うちゅう | 우주 | espaço | อวกาศ | 太空 | 太空',
  astronaut:
    'Astronaut | astronauta | astronaute | 宇宙飛行士, うちゅうひこうし | 우주 비행사 | astronauta | นักบินอวกาศ | 宇航员 | 太空人',
  stars: 'Sterne | estrellas | étoiles | 星, ほし | 별 | estrelas | ดวงดาว | 星星, 星空 | 星星, 星空',
  desert: 'Wüste | desierto | désert | 砂漠, さばく | 사막 | deserto | ทะเลทราย | 沙漠 | 沙漠',
  sand: 'Sand | arena | sable | 砂, すな | 모래 | areia | ทราย | 沙子 | 沙子',
  ocean: 'Ozean | océano | océan | 大海, たいかい | 대양 | oceano | มหาสมุทร | 海洋 | 海洋',
  underwater:
    'unter Wasser | bajo el agua | sous l’eau | 水中, すいちゅう | 물속 | debaixo d’água | ใต้น้ำ | 水下 | 水下',
  sea: 'Meer | mar | mer | 海, うみ | 바다 | mar | ทะเล | 大海 | 大海',
  blue: 'blau | azul | bleu | 青, あお | 파랑 | azul | สีน้ำเงิน | 蓝色 | 藍色',
  'pop art': 'Pop-Art | arte pop | pop art | ポップアート | 팝아트 | pop art | ป๊อปอาร์ต | 波普艺术 | 普普藝術',
  comic: 'Comic | cómic | bande dessinée, BD | 漫画, まんが | 만화 | quadrinhos | การ์ตูนช่อง | 漫画 | 漫畫',
  colorful: 'bunt | colorido | coloré | カラフル | 알록달록 | colorido | สีสัน | 多彩 | 多彩',
  dots: 'Punkte | puntos | points | 水玉, みずたま | 점 | pontos | จุด | 圆点 | 圓點',
  watercolor: 'Aquarell | acuarela | aquarelle | 水彩画, すいさいが | 수채화 | aquarela | สีน้ำ | 水彩 | 水彩',
  soft: 'weich | suave | doux | 柔らかい, やわらかい | 부드러운 | suave | นุ่มนวล | 柔和 | 柔和',
  portrait: 'Porträt | retrato | portrait | 肖像, しょうぞう, ポートレート | 초상화 | retrato | ภาพบุคคล | 肖像 | 肖像',
  studio: 'Studio | estudio | studio | スタジオ | 스튜디오 | estúdio | สตูดิโอ | 影棚 | 攝影棚',
  headshot:
    'Bewerbungsfoto | foto de carné | photo d’identité | 証明写真, しょうめいしゃしん | 증명사진 | foto 3x4 | รูปติดบัตร | 证件照 | 證件照',
  profile:
    'Profilbild | foto de perfil | photo de profil | プロフィール | 프로필 | foto de perfil | โปรไฟล์ | 头像 | 大頭貼',
  vintage: 'Vintage | vintage | vintage | ビンテージ | 빈티지 | vintage | วินเทจ | 怀旧 | 懷舊',
  seventies: '70er | años 70 | années 70 | 70年代 | 70년대 | anos 70 | ยุค 70 | 70年代 | 70年代',
  drawing: 'Zeichnung | dibujo | dessin | 線画, せんが, 似顔絵, にがおえ | 드로잉 | desenho | ลายเส้น | 素描 | 素描',
  sketch: 'Skizze | boceto | croquis | スケッチ | 스케치 | esboço | ภาพร่าง | 速写 | 速寫',
  pencil: 'Bleistift | lápiz | crayon | 鉛筆, えんぴつ | 연필 | lápis | ดินสอ | 铅笔 | 鉛筆',
  clay: 'Knete | plastilina | pâte à modeler | 粘土, ねんど | 점토 | massinha | ดินปั้น, ดินน้ำมัน | 黏土 | 黏土',
  toy: 'Spielzeug | juguete | jouet | おもちゃ | 장난감 | brinquedo | ของเล่น | 玩具 | 玩具',
  '3d': '3D | 3D | 3D | 3D | 3D | 3D | 3 มิติ | 3D | 3D',
  cute: 'niedlich, süß | adorable | mignon | かわいい | 귀여운 | fofo | น่ารัก | 可爱 | 可愛',
  hero: 'Held | héroe | héros | ヒーロー | 영웅 | herói | ฮีโร่ | 英雄 | 英雄',
  superhero:
    'Superheld | superhéroe | super-héros | スーパーヒーロー | 슈퍼히어로 | super-herói | ซูเปอร์ฮีโร่ | 超级英雄 | 超級英雄',
  crown: 'Krone | corona | couronne | 冠, かんむり | 왕관 | coroa | มงกุฎ | 花冠, 皇冠 | 花冠, 皇冠',
  meadow: 'Wiese | pradera | prairie | 草原, そうげん | 들판 | campo | ทุ่งหญ้า | 草地 | 草地',
  candle: 'Kerze | vela | bougie | ろうそく, キャンドル | 촛불 | vela | เทียน | 蜡烛 | 蠟燭',
  friends: 'Freunde | amigos | amis | 友達, ともだち | 친구 | amigos | เพื่อน | 朋友, 闺蜜 | 朋友, 閨蜜',
  group: 'Gruppe | grupo | groupe | グループ | 단체 | grupo | กลุ่ม | 合影 | 合照',
  family:
    'Familie | familia | famille | 家族, かぞく | 가족, 가족사진 | família | ครอบครัว | 家人, 全家福 | 家人, 全家福',
  together: 'zusammen | juntos | ensemble | 一緒, いっしょ | 함께 | juntos | ด้วยกัน | 一起 | 一起',
  camping: 'Zelten | acampada | camping | キャンプ | 캠핑 | acampamento | แคมป์ปิ้ง | 露营 | 露營',
  fire: 'Feuer | fuego | feu | 火, 焚き火, たきび | 불 | fogo | ไฟ | 篝火 | 營火',
  couple: 'Paar | pareja | couple | カップル, 恋人, こいびと | 커플, 연인 | casal | คู่รัก, แฟน | 情侣 | 情侶',
  love: 'Liebe | amor | amour | 愛, あい | 사랑 | amor | ความรัก | 爱情 | 愛情',
  tiny: 'winzig | diminuto | minuscule | 小さい, ちいさい | 작은 | minúsculo | จิ๋ว | 迷你 | 迷你',
  balloon: 'Ballon | globo | ballon | 風船, ふうせん | 풍선 | balão | บอลลูน | 气球 | 氣球',
  cup: 'Tasse | taza | tasse | カップ | 컵 | xícara | ถ้วย | 杯子 | 杯子',
  'snow globe':
    'Schneekugel | bola de nieve | boule à neige | スノードーム | 스노볼 | globo de neve | ลูกแก้วหิมะ | 雪花球 | 雪花球',
  birthday: 'Geburtstag | cumpleaños | anniversaire | 誕生日, たんじょうび | 생일 | aniversário | วันเกิด | 生日 | 生日',
  age: 'Alter | edad | âge | 年齢, ねんれい | 나이 | idade | อายุ | 年龄 | 年齡',
  party: 'Feier | fiesta | fête | パーティー | 파티 | festa | ปาร์ตี้ | 派对 | 派對',
  balloons: 'Luftballons | globos | ballons | バルーン | 풍선들 | balões | ลูกโป่ง | 彩色气球 | 彩色氣球',
  background: 'Hintergrund | fondo | arrière-plan, fond | 背景, はいけい | 배경 | fundo | พื้นหลัง | 背景 | 背景',
  prompt: 'Beschreibung | descripción | description | プロンプト | 프롬프트 | descrição | พรอมต์ | 提示词 | 提示詞',
  place: 'Ort | lugar | lieu | 場所, ばしょ | 장소 | lugar | สถานที่ | 地点 | 地點',
  live: 'lebendig | en vivo | vivant | ライブ | 라이브 | ao vivo | ไลฟ์ | 实况 | 實況',
  christmas: 'Weihnachten | Navidad | Noël | クリスマス | 크리스마스 | Natal | คริสต์มาส | 圣诞节 | 聖誕節',
  video: 'Video | vídeo | vidéo | 動画, どうが, ビデオ | 동영상, 비디오 | vídeo | วิดีโอ, คลิป | 视频 | 影片',
  text: 'Text | texto | texte | 文章, ぶんしょう | 텍스트 | texto | ข้อความ | 文字 | 文字',
  story: 'Geschichte | historia | histoire | 物語, ものがたり | 이야기 | história | เรื่องราว | 故事 | 故事',
  animate: 'animieren | animar | animer | 動かす, うごかす | 움직이는 사진 | animar | ทำให้เคลื่อนไหว | 动起来 | 動起來',
  photo: 'Foto, Bild | foto, imagen | photo | 写真, しゃしん | 사진 | foto, imagem | รูปถ่าย | 照片 | 照片',
  move: 'Bewegung | movimiento | mouvement | 動き, うごき | 움직임 | movimento | เคลื่อนไหว | 动作 | 動作',
  fly: 'fliegen | volar | voler | 飛ぶ, とぶ | 날다 | voar | บิน | 飞行 | 飛行',
  car: 'Auto | coche, auto | voiture | 車, くるま | 자동차 | carro | รถยนต์ | 汽车 | 汽車',
  hug: 'Umarmung | abrazo | câlin | ハグ | 포옹 | abraço | กอด | 拥抱 | 擁抱',
  years: 'Jahre | años | années | 年月, としつき | 세월 | anos | ปี | 岁月 | 歲月',
  child: 'Kind | niño | enfant | 子供, こども | 아이 | criança | เด็ก | 孩子 | 孩子',
  memories: 'Erinnerungen | recuerdos | souvenirs | 思い出, おもいで | 추억 | lembranças | ความทรงจำ | 回忆 | 回憶',
  cartoon:
    'Zeichentrick | dibujos animados, caricatura | dessin animé, caricature | アニメ, イラスト | 애니메이션 | desenho animado, caricatura | การ์ตูน | 卡通 | 卡通',
  lines: 'Linien | líneas | lignes | 線, せん | 선 | linhas | เส้น | 线条 | 線條',
  glow: 'leuchten | brillo | lueur | 光, ひかり | 빛 | brilho | เรืองแสง | 发光 | 發光',
  restore: 'wiederherstellen | restaurar | restaurer | 復元, ふくげん | 복원 | restaurar | ฟื้นฟู | 修复 | 修復',
  'old photo':
    'altes Foto, alte Bilder | foto antigua | vieille photo | 古い写真, ふるいしゃしん | 옛날 사진 | foto antiga | รูปเก่า | 老照片 | 老照片',
  repair: 'reparieren | reparar | réparer | 修理, しゅうり | 수리 | consertar | ซ่อมแซม | 修补 | 修補',
  colorize: 'kolorieren | colorear | coloriser | カラー化, からーか | 색칠 | colorir | เติมสี | 上色 | 上色',
  brush: 'Pinsel | pincel | pinceau | 筆, ふで, ブラシ | 붓 | pincel | แปรง | 画笔 | 畫筆',
  paint: 'malen | pintar | peindre | 塗る, ぬる | 칠하기 | pintar | ระบายสี | 涂抹 | 塗抹',
  draw: 'zeichnen | dibujar | dessiner | 描く, かく | 그리기 | desenhar | วาด | 画画 | 畫畫',
  sharp: 'scharf | nítido | net | 鮮明, せんめい | 선명한 | nítido | คมชัด | 清晰 | 清晰',
  quality: 'Qualität | calidad | qualité | 画質, がしつ | 화질 | qualidade | คุณภาพ | 画质 | 畫質',
  hd: 'HD | HD | HD | HD, 高画質, こうがしつ | 고화질 | HD | HD | 高清 | 高畫質, 高清',
  blurry: 'unscharf | borroso | flou | ぼやけ | 흐린 | borrado | เบลอ | 模糊 | 模糊',
  remove: 'entfernen | quitar | supprimer | 消す, けす | 제거 | remover | ลบออก, ลบคน | 去除, 去路人 | 去除, 去路人',
  erase:
    'radieren, Radiergummi | borrar | effacer, gomme | 消しゴム, けしごむ | 지우기, 지우개 | apagar | ยางลบ | 擦除, 橡皮擦 | 擦除, 橡皮擦',
  clean: 'aufräumen | limpiar | nettoyer | きれい | 깨끗한 | limpar | สะอาด | 清理 | 清理',
  clothes: 'Kleidung, Klamotten | ropa | vêtements | 服, ふく | 옷 | roupa | เสื้อผ้า | 衣服 | 衣服',
  outfit: 'Outfit | conjunto | tenue | コーデ | 코디 | look | ชุด | 穿搭 | 穿搭',
  fashion: 'Mode | moda | mode | ファッション | 패션 | moda | แฟชั่น | 时尚 | 時尚',
  replace: 'ersetzen | reemplazar | remplacer | 置き換え, おきかえ | 바꾸기 | substituir | แทนที่ | 替换 | 替換',
  'cut out': 'ausschneiden | recortar | détourer | 切り抜き, きりぬき | 누끼, 오려내기 | recortar | ไดคัท | 抠图 | 去背',
  chat: 'Chat | chat | discussion | チャット | 채팅 | conversa | แชท | 聊天 | 聊天',
  edit: 'bearbeiten | editar | retoucher | 編集, へんしゅう | 편집 | editar | แก้ไข | 编辑 | 編輯',
  change: 'ändern | cambiar | modifier | 変更, へんこう | 변경 | mudar | เปลี่ยน | 更改 | 更改',
  makeup:
    'Make-up, schminken | maquillaje | maquillage | メイク, 化粧, けしょう | 화장, 메이크업 | maquiagem | แต่งหน้า | 化妆 | 化妝',
  beauty: 'Schönheit | belleza | beauté | 美容, びよう | 뷰티 | beleza | ความงาม | 美颜 | 美顏',
  lipstick: 'Lippenstift | pintalabios | rouge à lèvres | 口紅, くちべに | 립스틱 | batom | ลิปสติก | 口红 | 口紅',
  muscle: 'Muskeln | músculos | muscles | 筋肉, きんにく | 근육 | músculos | กล้ามเนื้อ | 肌肉 | 肌肉',
  fitness: 'Fitness | gimnasio | musculation | フィットネス | 피트니스 | academia | ฟิตเนส | 健身 | 健身',
  strong: 'stark | fuerte | fort | 強い, つよい | 강한 | forte | แข็งแรง | 强壮 | 強壯',
  hair: 'Haare | pelo, cabello | cheveux | 髪, かみ | 머리 | cabelo | ผม | 头发 | 頭髮',
  haircut:
    'Frisur | corte de pelo | coupe de cheveux | 髪型, かみがた | 헤어스타일 | corte de cabelo | ทรงผม | 发型 | 髮型',
  color: 'Farbe | color | couleur | 色, いろ | 색깔, 컬러 | cor | สี | 颜色 | 顏色',
  filter: 'Filter | filtro | filtre | フィルター, 加工, かこう | 필터 | filtro | ฟิลเตอร์ | 滤镜 | 濾鏡',
  nature: 'Natur | naturaleza | nature | 自然, しぜん | 자연 | natureza | ธรรมชาติ | 自然 | 自然',
  '80s':
    '80er Jahre | los 80, ochentero | années 80, années quatre-vingt | 八十年代, はちじゅうねんだい | 80년대 감성 | oitentista | ยุค 80s | 80年代风 | 80年代風',
  '70s':
    '70er Jahre | los 70, setentero | années 70, années soixante-dix | 七十年代, ななじゅうねんだい | 70년대 감성 | setentista | ยุค 70s | 70年代风 | 70年代風',
  '90s': '90er | años 90 | années 90 | 90年代 | 90년대 | anos 90 | ยุค 90 | 90年代 | 90年代',
  avatar:
    'Avatar | avatar | avatar | アバター, アイコン | 아바타, 캐릭터 | avatar | อวตาร | 虚拟形象, 头像 | 虛擬形象, 頭像',
  pet: 'Haustier, Tier | mascota, animal | animal de compagnie, animaux | ペット, 動物, どうぶつ | 반려동물, 동물 | pet, animal | สัตว์เลี้ยง | 宠物, 动物 | 寵物, 動物',
  cat: 'Katze | gato | chat, chaton | 猫, ねこ | 고양이 | gato | แมว | 猫, 猫咪 | 貓, 貓咪',
  dog: 'Hund | perro | chien | 犬, いぬ | 강아지, 개 | cachorro, cão | หมา, สุนัข | 狗, 狗狗 | 狗, 狗狗',
  linkedin: 'LinkedIn | LinkedIn | LinkedIn | LinkedIn | 링크드인 | LinkedIn | LinkedIn | 领英 | LinkedIn',
  professional:
    'professionell, Business | profesional | professionnel | ビジネス, プロ | 비즈니스, 전문가 | profissional | มืออาชีพ | 职业照, 专业 | 專業, 形象照',
  selfie: 'Selfie | selfi, selfie | selfie | 自撮り, じどり | 셀카 | selfie | เซลฟี่ | 自拍 | 自拍',
  anime: 'Anime | anime | anime | アニメ風, あにめふう | 애니 | anime | อนิเมะ | 动漫, 动画 | 動漫, 動畫',
  manga: 'Manga | manga | manga | マンガ | 일본 만화 | mangá | มังงะ | 日漫 | 日漫',
  valentine:
    'Valentinstag | San Valentín | Saint-Valentin | バレンタイン | 발렌타인 | Dia dos Namorados | วาเลนไทน์ | 情人节 | 情人節',
  fantasy: 'Fantasy | fantasía | fantastique | ファンタジー | 판타지 | fantasia | แฟนตาซี | 奇幻 | 奇幻',
  magic: 'Magie, Zauber | magia | magie | 魔法, まほう | 마법 | magia | เวทมนตร์ | 魔法 | 魔法',
  beach: 'Strand | playa | plage | ビーチ, 海辺, うみべ | 해변 | praia | ชายหาด | 海滩, 海边 | 海灘, 海邊',
  vacation: 'Ferien | vacaciones | vacances | 休暇, きゅうか, バカンス | 휴가 | férias | วันหยุด | 度假 | 度假',
  dance:
    'tanzen, Tanz | bailar, baile | danser, danse | ダンス, 踊る, おどる | 춤, 댄스 | dançar, dança | เต้น | 跳舞, 舞蹈 | 跳舞, 舞蹈',
  wedding:
    'Hochzeit, Heirat | boda, casamiento | mariage | 結婚式, けっこんしき, ウェディング, 花嫁, はなよめ | 결혼식, 웨딩 | casamento | งานแต่งงาน | 婚礼, 结婚 | 婚禮, 結婚',
  baby: 'Baby | bebé | bébé | 赤ちゃん, あかちゃん, ベビー | 아기 | bebê | ทารก, เบบี๋ | 宝宝, 婴儿 | 寶寶, 嬰兒',
  '4k': '4K | 4K | 4K | 4K | 4K | 4K | 4K | 4K | 4K',
  upscale:
    'vergrößern, hochskalieren | ampliar | agrandir | 高解像度, こうかいぞうど | 업스케일 | ampliar | ขยายภาพ | 放大 | 放大',
  dress: 'Kleid | vestido | robe | ドレス | 드레스, 원피스 | vestido | เดรส | 裙子, 连衣裙 | 裙子, 洋裝',
  'remove background':
    'Hintergrund entfernen, freistellen | quitar fondo, eliminar fondo | supprimer le fond, enlever le fond | 背景削除, はいけいさくじょ, 背景透過, はいけいとうか | 배경 제거 | remover fundo, tirar fundo | ลบพื้นหลัง | 去除背景, 去背景 | 去除背景, 去背景',
  smile:
    'Lächeln | sonrisa, sonreír | sourire | 笑顔, えがお | 미소, 웃는 얼굴 | sorriso | ยิ้ม | 微笑, 笑容 | 微笑, 笑容',
  teeth: 'Zähne | dientes | dents | 歯, ホワイトニング | 치아 | dentes | ฟัน | 牙齿, 美白牙齿 | 牙齒',
  skin: 'Haut | piel | peau | 肌, はだ, 美肌, びはだ | 피부, 여드름 | pele | ผิว | 皮肤, 磨皮 | 皮膚, 磨皮',
  sunglasses:
    'Sonnenbrille | gafas de sol, lentes de sol | lunettes de soleil | サングラス | 선글라스 | óculos de sol, óculos escuros | แว่นกันแดด | 墨镜, 太阳镜 | 墨鏡, 太陽眼鏡',
  blur: 'Unschärfe, weichzeichnen | desenfocar | flouter | ぼかし | 블러, 흐리게 | desfocar | เบลอภาพ | 虚化 | 虛化',
  'passport photo':
    'Passbild, Passfoto | foto de pasaporte, pasaporte | photo de passeport, passeport | パスポート | 여권 사진 | foto de passaporte, passaporte | รูปพาสปอร์ต, พาสปอร์ต | 护照照片 | 護照照片',
  polaroid:
    'Polaroid, Sofortbild | polaroid | polaroid | ポラロイド, チェキ | 폴라로이드 | polaroid | โพลารอยด์ | 拍立得, 宝丽来 | 拍立得',
  'action figure':
    'Actionfigur, Figur | figura de acción, figura | figurine | フィギュア | 피규어 | boneco, action figure | ฟิกเกอร์ | 手办 | 公仔, 模型',
  'movie poster':
    'Filmplakat, Poster, Plakat | póster, cartel | affiche de film, affiche, poster | ポスター | 포스터 | pôster de filme, cartaz | โปสเตอร์ | 海报 | 海報',
  cosplay:
    'Cosplay, Kostüm | cosplay, disfraz | cosplay, déguisement | コスプレ | 코스프레, 코스튬 | cosplay, fantasia de cosplay | คอสเพลย์ | 角色扮演 | 角色扮演',
  face: 'Gesicht | cara, rostro | visage | 顔, かお | 얼굴 | rosto, cara | ใบหน้า, หน้า | 脸, 面部 | 臉, 臉部',
  gym: 'Fitnessstudio | gym | salle de sport | ジム | 헬스 | treino | ยิม | 健身房 | 健身房',
  body: 'Körper | cuerpo | corps | 体, からだ, ボディ | 몸, 몸매 | corpo | รูปร่าง, หุ่นดี | 身材, 身体 | 身材, 身體',
  'hair color':
    'Haarfarbe, Haare färben | color de pelo, tinte | couleur de cheveux, coloration | 髪色, かみいろ, ヘアカラー | 머리색, 염색 | cor do cabelo | สีผม, ย้อมผม | 染发, 发色 | 染髮, 髮色',
  blonde: 'blond | rubio, rubia | blond | 金髪, きんぱつ | 금발 | loiro, loira | ผมบลอนด์ | 金发 | 金髮',
  business:
    'Business, Bewerbung, Lebenslauf | negocios, currículum | affaires, CV | 履歴書, りれきしょ, 就活, しゅうかつ | 이력서, 취업 사진 | negócios, currículo | ธุรกิจ, สมัครงาน | 商务, 简历 | 商務, 履歷',
  glasses: 'Brille | gafas, lentes, anteojos | lunettes | 眼鏡, めがね, メガネ | 안경 | óculos | แว่นตา | 眼镜 | 眼鏡',
  hat: 'Hut, Mütze | sombrero, gorra | chapeau | 帽子, ぼうし | 모자 | chapéu, boné | หมวก | 帽子 | 帽子',
  scratches: 'Kratzer | arañazos | rayures | 傷, きず | 긁힌 사진 | arranhões | รอยขีดข่วน | 划痕 | 刮痕',
  eyes: 'Augen | ojos | yeux | 目元, めもと, アイメイク | 눈 화장 | olhos | ตา | 眼睛, 眼妆 | 眼睛, 眼妝',
  hugging: 'umarmen | abrazar | enlacer | 抱きしめる, だきしめる | 안아주기 | abraçar | โอบกอด | 抱抱 | 抱抱',
  hairstyle:
    'Frisuren, Haarschnitt | peinado | coiffure | ヘアスタイル, ヘアカット | 헤어 | penteado | แบบผม, ตัดผม | 发式, 剪发 | 髮式, 剪髮',
  fireworks:
    'Feuerwerk, Silvester | fuegos artificiales | feu d’artifice | 花火, はなび | 불꽃놀이 | fogos de artifício | พลุ, ดอกไม้ไฟ | 烟花 | 煙火',
  rainbow: 'Regenbogen | arcoíris | arc-en-ciel | 虹, にじ | 무지개 | arco-íris | สายรุ้ง | 彩虹 | 彩虹',
};

/** The words for what the English one says; none in English itself and in a language that the app doesn't speak. */
export function wordsFor(english: string, language: string): string[] {
  const place = languages.indexOf(language);
  return rows[english]?.split(' | ')[place]?.split(', ') ?? [];
}
