import national from 'china-area-data/data.json'

/** South, west, north and east, in degrees. */
type Box = readonly [number, number, number, number]

/** One node of the national division tree. */
export interface Division {
  code: string
  name: string
  /** 1 province, 2 city, 3 district. */
  level: 1 | 2 | 3
  /** A city of a province's rank: below it "市辖区" and "县" stand in the place of cities. */
  municipality?: true
  children?: readonly Division[]
  /** Of the districts with known places only. Boxes of neighbours overlap. */
  box?: Box
}

const BOXES: Record<string, Box> = {
  510104: [30.55, 104.06, 30.68, 104.17], // 锦江区
  510105: [30.63, 103.91, 30.72, 104.09], // 青羊区
  510106: [30.66, 103.96, 30.79, 104.1], // 金牛区
  510107: [30.5, 103.93, 30.66, 104.1], // 武侯区
  510108: [30.61, 104.07, 30.74, 104.21], // 成华区
  510112: [30.45, 104.13, 30.72, 104.45], // 龙泉驿区
  510113: [30.66, 104.13, 30.92, 104.49], // 青白江区
  510114: [30.69, 103.9, 30.96, 104.28], // 新都区
  510115: [30.6, 103.69, 30.8, 103.93], // 温江区
  510116: [30.22, 103.79, 30.67, 104.25], // 双流区
  510117: [30.7, 103.7, 30.95, 104.04], // 郫都区
  510118: [30.32, 103.69, 30.55, 103.98], // 新津区
  510121: [30.48, 104.34, 30.96, 104.88], // 金堂县
  510129: [30.41, 102.99, 30.84, 103.75], // 大邑县
  510131: [30.08, 103.31, 30.35, 103.7], // 蒲江县
  510181: [30.74, 103.41, 31.37, 103.8], // 都江堰市
  510182: [30.9, 103.58, 31.43, 104.17], // 彭州市
  510183: [30.2, 103.06, 30.55, 103.76], // 邛崃市
  510184: [30.49, 103.12, 30.89, 103.82], // 崇州市
  510185: [30.09, 104.18, 30.66, 104.89], // 简阳市
  510703: [31.25, 104.49, 31.7, 104.85], // 涪城区
  510704: [31.3, 104.65, 31.79, 105.2], // 游仙区
  510705: [31.32, 104.09, 31.79, 104.64], // 安州区
  510722: [30.71, 104.72, 31.44, 105.31], // 三台县
  510723: [30.89, 105.2, 31.5, 105.71], // 盐亭县
  510725: [31.41, 104.95, 31.85, 105.46], // 梓潼县
  510726: [31.58, 103.75, 32.24, 104.74], // 北川羌族自治县
  510727: [31.98, 103.84, 33.03, 104.99], // 平武县
  510781: [31.53, 104.51, 32.32, 105.28], // 江油市
  500103: [29.53, 106.5, 29.58, 106.6], // 渝中区
  500104: [29.36, 106.4, 29.51, 106.53], // 大渡口区
  500105: [29.55, 106.43, 29.68, 106.89], // 江北区
  500106: [29.46, 106.24, 29.78, 106.52], // 沙坪坝区
  500107: [29.26, 106.25, 29.56, 106.55], // 九龙坡区
  500108: [29.44, 106.54, 29.62, 106.79], // 南岸区
  500109: [29.65, 106.26, 30.11, 106.72], // 北碚区
  500112: [29.57, 106.45, 30.1, 106.98], // 渝北区
  500113: [29.12, 106.43, 29.76, 106.99], // 巴南区
}

const { 510132: _renamed, ...chengdu } = national[510100]

/** The names of what lies below a code. 新津 has become a district since the data set was made. */
const NAMES: Record<string, Record<string, string>> = {
  ...national,
  510100: { ...chengdu, 510118: '新津区' },
}

const COUNTRY = '86'
const MUNICIPALITIES = ['110000', '120000', '310000', '500000']
/** 台湾, 香港 and 澳门 are not divided here. */
const UNDIVIDED = ['710000', '810000', '820000']

/** What a municipality has in the place of cities. */
export const isPlaceholder = (name: string) => name === '市辖区' || name === '县'

function below(parent: string, level: Division['level']): Division[] {
  return Object.entries(NAMES[parent] ?? {}).flatMap(([code, name]): Division | Division[] => {
    // The statistics' own headings are no places. Counties that a province rules rank as cities.
    if (level === 3) return isPlaceholder(name) ? [] : { code, name, level, box: BOXES[code] }
    if (name.endsWith('直辖县级行政区划')) return below(code, level)
    return {
      code,
      name,
      level,
      ...(MUNICIPALITIES.includes(code) && { municipality: true }),
      children: UNDIVIDED.includes(code) ? [] : below(code, level === 1 ? 2 : 3),
    }
  })
}

export const provinces: readonly Division[] = below(COUNTRY, 1)
